import { ElAlert } from 'element-plus'
import 'element-plus/es/components/alert/style/css'

/** Used for every `<el-alert>`. Alerts can't be closed, because their texts stay important while the screen is open. */
ElAlert.setPropsDefaults({ closable: false, showIcon: true })
export default ElAlert
