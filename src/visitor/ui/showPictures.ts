import { showDialog } from './ask'
import PictureViewer from './PictureViewer.vue'

/** Shows pictures over the whole panel. `start` is the index of the first one to show. */
export const showPictures = (pictures: string[], start = 0) => showDialog(PictureViewer, { pictures, start })
