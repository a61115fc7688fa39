/** The panels of the cloud operations centre. They are its tabs and cards, and the menu of the cloud console. */
export const opsModules = [
  { key: 'dashboard', title: '运维大屏', icon: 'Odometer', desc: '平台经营总览与设备在线监控' },
  { key: 'onboard', title: '用户开通', icon: 'OfficeBuilding', desc: '景区租户录入与开工单生成' },
  { key: 'assign', title: '账号分配', icon: 'UserFilled', desc: '为各租户开通并分配超级管理员账号' },
  { key: 'ota', title: 'OTA升级', icon: 'Upload', desc: '按升级对象筛选用户并下发版本升级' },
  { key: 'contract', title: '合同中心', icon: 'Document', desc: '合同电子版上传、要素识别与合同台账' },
  { key: 'admin', title: '管理中心', icon: 'Setting', desc: '中心账号、找回密码与登录审计' },
  {
    key: 'comfort',
    title: '全局舒适度',
    icon: 'Sunny',
    desc: '游客舒适度小模型全局服务量与近 30 天服务用户数趋势',
  },
  {
    key: 'trip',
    title: '全局行程规划',
    icon: 'Guide',
    desc: '行程规划小模型全局用量与近 3-15 天用户数量趋势',
  },
  {
    key: 'llm',
    title: '大模型平台',
    icon: 'Cpu',
    desc: '接入豆包/千问/DeepSeek/混元，投喂蒸馏出本地小模型，按最省 token 的路由服务客户',
  },
  {
    key: 'edge',
    title: '边缘节点',
    icon: 'Monitor',
    desc: '各景区装到本地的 Windows 单机版：在线状态、程序版本、本地数据量与最近备份',
  },
] as const

export type OpsModuleKey = (typeof opsModules)[number]['key']

export const opsModuleKeys = opsModules.map(({ key }) => key)
export const opsDefaultModule: OpsModuleKey = 'dashboard'

/** The path of a panel. That of the default panel has no query. */
export const opsModulePath = (key?: string): string =>
  !key || key === opsDefaultModule ? '/cloud/ops' : `/cloud/ops?m=${key}`
