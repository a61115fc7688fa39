/** The phone panel of the frame. What is drawn into it has the skin's colours and covers no more than the panel. */
export const PANEL_ID = 'visitor-panel'
