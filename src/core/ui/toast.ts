import 'element-plus/es/components/message/style/css'

/** A short message that goes away by itself. Light enough for the login pages. */
export { ElMessage as message } from 'element-plus'
