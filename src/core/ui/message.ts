/*
 * What the consoles say to their user in passing. The visitor app has pieces of its own: nothing
 * that it loads first may import this file, which brings the control kit.
 */
import 'element-plus/es/components/notification/style/css'

export { message } from './toast'
export { ElNotification as notification } from 'element-plus'
