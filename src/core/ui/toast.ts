import { ElMessage } from 'element-plus'
import 'element-plus/es/components/message/style/css'

/** A short message that goes away by itself. Light enough for the login pages. */
export const message = ElMessage
