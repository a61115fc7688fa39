import 'element-plus/es/components/notification/style/css'

/** For what somebody should see although nothing was pressed: it stays for some seconds, in a corner. */
export { ElNotification as notification } from 'element-plus'
