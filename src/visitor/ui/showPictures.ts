import { showDialog } from './ask'
import PictureViewer from './PictureViewer.vue'

/** Shows pictures over the whole panel, beginning with the one that was tapped, counted from 0. */
export const showPictures = (pictures: string[], start = 0) => showDialog(PictureViewer, { pictures, start })
