import 'element-plus/es/components/image-viewer/style/css'

/** Fetched when somebody looks closer at a picture. */
export { ElImageViewer as default } from 'element-plus'
