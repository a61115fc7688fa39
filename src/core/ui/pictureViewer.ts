import 'element-plus/es/components/image-viewer/style/css'

/** The viewer has a separate file, because it is loaded only when a user opens a picture. */
export { ElImageViewer as default } from 'element-plus'
