import { ElTag } from 'element-plus'
import 'element-plus/es/components/tag/style/css'

/** Used for every `<el-tag>`. Without a transition, it appears together with the text around it. */
ElTag.setPropsDefaults({ disableTransitions: true })
export default ElTag
