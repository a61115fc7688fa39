import 'element-plus/es/components/message/style/css'

/** What the consoles say in passing. Light enough for the login pages. */
export { ElMessage as message } from 'element-plus'
