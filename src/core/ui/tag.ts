import { ElTag } from 'element-plus'
import 'element-plus/es/components/tag/style/css'

/** Every `<el-tag>`: it stands at once, like the words beside it. */
ElTag.setPropsDefaults({ disableTransitions: true })
export default ElTag
