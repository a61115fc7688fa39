import 'element-plus/es/components/message/style/css'

/** Shows a toast in the consoles. Small enough for the login pages, unlike the whole of Element Plus. */
export { ElMessage as message } from 'element-plus'
