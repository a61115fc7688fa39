/** Id of the frame's phone panel. Dialogs are teleported into it, to get its size and the skin's colours. */
export const PANEL_ID = 'visitor-panel'
