import { ElAlert } from 'element-plus'
import 'element-plus/es/components/alert/style/css'

/** Every `<el-alert>`: it stays as long as what it says, so nobody can close it. */
ElAlert.setPropsDefaults({ closable: false, showIcon: true })
export default ElAlert
