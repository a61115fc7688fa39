import 'element-plus/es/components/notification/style/css'

/** Shows a notice in a corner for some seconds. For events that the user hasn't caused by a click. */
export { ElNotification as notification } from 'element-plus'
