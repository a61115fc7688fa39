import {
  SKIN_SOURCES,
  WELCOME_TEXT_TYPES,
  type HomeModule,
  type OfferedSkin,
  type Skin,
  type VisitorTheme,
  type WelcomeText,
} from '../../../src/core/records/ec/appearance'
import type { Area, Call } from '../../core/call'
import { keepFile } from '../../core/files'
import { addTo, changeIn, pageOf, removeFrom } from '../../core/kept'
import { refuse } from '../../core/refusal'
import { records, remembered } from '../../core/world'

const inOrder = (a: { sortOrder: number }, b: { sortOrder: number }) => a.sortOrder - b.sortOrder

const DEFAULT_SKIN = 'NATURE'

const newSkin: Omit<Skin, 'id' | 'code' | 'name' | 'primary' | 'secondary'> = {
  coverImage: '',
  bgImage: '',
  sortOrder: 99,
  status: 1,
  cEndEnabled: 0,
  isSpec: 0,
  skinSource: 'CUSTOM',
  skinSourceDesc: SKIN_SOURCES.CUSTOM,
  remark: '',
}

const builtIn = {
  ...newSkin,
  cEndEnabled: 1,
  isSpec: 1,
  skinSource: 'SPEC',
  skinSourceDesc: SKIN_SOURCES.SPEC,
} as const

const skins = records<Skin>(
  'id',
  () => [
    { ...builtIn, code: 'NATURE', name: '自然风光', primary: '#2E8B6F', secondary: '#A8D5BA', sortOrder: 1 },
    {
      ...builtIn,
      code: 'GUOCHAO_V2',
      name: '国潮风',
      primary: '#C23A2B',
      secondary: '#1E3A5F',
      sortOrder: 2,
    },
    { ...builtIn, code: 'CARTOON', name: '亲子卡通', primary: '#FF9F43', secondary: '#54A0FF', sortOrder: 3 },
    {
      ...newSkin,
      code: 'SKIN_CHAOXI',
      name: '潮汐蓝',
      primary: '#1F6F9F',
      secondary: '#9FD3E6',
      sortOrder: 4,
      cEndEnabled: 1,
      remark: '夏季赶海活动',
    },
  ],
  '皮肤不存在或已删除',
)

/** The skins that signed-in visitors picked. */
const pickedSkins = remembered(() => new Map<number, string>())

function offeredSkins({ scope, caller }: Call): OfferedSkin[] {
  const offered = skins(scope).where((skin) => skin.status === 1 && skin.cEndEnabled === 1)
  const picked = (caller && pickedSkins(scope).get(caller.userId)) ?? DEFAULT_SKIN
  return offered.sort(inOrder).map(({ code, name, primary, secondary, coverImage, bgImage }) => {
    return { code, name, primary, secondary, coverImage, bgImage, current: code === picked }
  })
}

const themes = records<VisitorTheme>(
  'id',
  () => [
    { name: '生态绿', primaryColor: '#2E8B6F', coverUrl: '', applied: false },
    { name: '礁石青', primaryColor: '#0D7C86', coverUrl: '', applied: false },
    { name: '晚霞红', primaryColor: '#B8523C', coverUrl: '', applied: false },
  ],
  '主题不存在或已删除',
)

const welcomeTexts = records<WelcomeText>(
  'id',
  () => [
    { content: '{nickname}，欢迎回到澄湾岩汐！', type: 'WELCOME', loginOnly: 1, sortOrder: 1, status: 1 },
    { content: '欢迎来到澄湾岩汐国家地质公园', type: 'WELCOME', loginOnly: 0, sortOrder: 2, status: 1 },
    { content: '当前体感较舒适，适合栈道漫步', type: 'COMFORT', loginOnly: 0, sortOrder: 3, status: 1 },
    {
      content: '今日低潮 15:20，赶海区 14:00 起开放',
      type: 'NOTICE',
      loginOnly: 0,
      sortOrder: 4,
      status: 1,
    },
  ],
  '文案不存在或已删除',
)

const namesVisitor = ({ content }: WelcomeText) => content.includes('{nickname}')

/** A guest gets no text that would show a bare placeholder. */
function marquee({ scope, caller }: Call) {
  const name = caller?.realName || caller?.username || ''
  const items = welcomeTexts(scope)
    .where((text) => text.status === 1 && (!!caller || !(text.loginOnly || namesVisitor(text))))
    .sort(inOrder)
    .map(({ content, type }) => ({ content: content.replaceAll('{nickname}', name), type }))
  return { items, logged: !!caller }
}

const newModule: Omit<HomeModule, 'id' | 'moduleKey' | 'moduleName'> = {
  icon: 'Grid',
  iconColor: '#2f6bff',
  sortOrder: 999,
  jumpType: 'CATEGORY',
  jumpTarget: '',
  categoryCode: '',
  ownerType: 'PLATFORM',
  priceControl: 'PLATFORM',
  remark: '',
  status: 1,
}

type Seed = [key: string, name: string, icon: string, iconColor: string, target: string]

/** A target is a page of the visitor app, a product category, or nothing yet. */
const MODULES: Seed[] = [
  ['ticket', '门票预约', 'Ticket', '#0d9488', '/ec/h5/ticket'],
  ['guide', '导游预约', 'User', '#2f6bff', '/ec/h5/tour-guide'],
  ['show', '演出预约', 'Calendar', '#8b5cf6', '/ec/h5/show'],
  ['transit', '交通预约', 'Guide', '#0891b2', '/ec/h5/transit'],
  ['hotel', '酒店民宿', 'House', '#f59e0b', 'HOTEL'],
  ['handicraft', '非遗文创', 'Present', '#db2777', 'HANDICRAFT'],
  ['food', '餐饮美食', 'Dish', '#ef4444', 'FOOD'],
  ['hanfu', '汉服租赁', 'Avatar', '#db2777', '/ec/h5/hanfu'],
  ['camp', '露营烧烤', 'Sunny', '#16a34a', 'CAMP'],
  ['script', '剧本杀', 'Reading', '#8b5cf6', 'SCRIPT'],
  ['appointment', '项目预约', 'Flag', '#0891b2', '/ec/h5/appointment'],
  ['drive', '自驾游', 'Van', '#2f6bff', '/ec/h5/drive'],
  ['buddy', '周边搭子', 'Compass', '#16a34a', '/ec/h5/buddy'],
  ['gift', '土特产', 'Gift', '#f59e0b', 'SOUVENIR'],
  ['cruise', '观海游船', 'Ship', '#0891b2', ''],
]

const MERCHANTS_OWN = ['hotel', 'food', 'camp', 'script']

const modules = records<HomeModule>(
  'id',
  () =>
    MODULES.map(([moduleKey, moduleName, icon, iconColor, target], i) => ({
      ...newModule,
      moduleKey,
      moduleName,
      icon,
      iconColor,
      sortOrder: i + 1,
      jumpType: target.startsWith('/') ? 'PAGE' : target ? 'CATEGORY' : 'NONE',
      jumpTarget: target.startsWith('/') ? target : '',
      categoryCode: target.startsWith('/') ? '' : target,
      ownerType: MERCHANTS_OWN.includes(moduleKey) ? 'MERCHANT' : 'PLATFORM',
      priceControl: MERCHANTS_OWN.includes(moduleKey) ? 'MERCHANT' : 'PLATFORM',
    })),
  '模块不存在或已删除',
)

const allModules = ({ scope }: Call) => modules(scope).all().sort(inOrder)

function saveModule({ scope, body }: Call) {
  const table = modules(scope)
  const { id, ...given } = body<Partial<HomeModule>>()
  const cleared = { jumpTarget: '', categoryCode: '', remark: '' }
  if (id) {
    const { moduleKey } = table.get(id)
    return table.change(id, { ...cleared, ...given, moduleKey })
  }
  if (!/^[a-z0-9_]+$/.test(given.moduleKey ?? '')) refuse('模块编码只能用小写字母、数字和下划线')
  if (table.where(({ moduleKey }) => moduleKey === given.moduleKey).length) refuse('模块编码已被使用')
  return table.add({ ...newModule, ...given })
}

export const appearanceArea: Area = {
  'GET /api/v1/ec/skin/list': offeredSkins,
  'PUT /api/v1/ec/skin/apply': (call) => {
    const { code } = call.body<{ code: string }>()
    if (!offeredSkins(call).some((skin) => skin.code === code)) refuse('该皮肤未上架')
    if (call.caller) pickedSkins(call.scope).set(call.caller.userId, code)
  },
  'GET /api/v1/ec/skin/admin/list': pageOf(skins, {
    search: ['name', 'code'],
    same: ['skinSource'],
    order: inOrder,
  }),
  'POST /api/v1/ec/skin/admin/upload': async (call) => {
    const text = (field: string) => String(call.form.get(field) ?? '').trim()
    if (!text('name')) refuse('请填写皮肤名称')
    const cover = await keepFile(call, ['picture'], 'cover')
    const background = call.form.get('bg') ? await keepFile(call, ['picture'], 'bg') : undefined
    skins(call.scope).add({
      ...newSkin,
      code: `SKIN_${call.scope.now().toString(36).toUpperCase()}`,
      name: text('name'),
      remark: text('remark'),
      primary: '#2E8B6F',
      secondary: '#A8D5BA',
      coverImage: cover.url,
      bgImage: background?.url ?? '',
    })
    return { tip: '皮肤已上传，确认效果后再上架游客端' }
  },
  'PUT /api/v1/ec/skin/admin/toggle-c-end': ({ scope, body }) => {
    const { id, enabled } = body<{ id: number; enabled: number }>()
    skins(scope).change(id, { cEndEnabled: enabled ? 1 : 0 })
  },
  'PUT /api/v1/ec/skin/admin/{id}': changeIn(skins),
  'DELETE /api/v1/ec/skin/admin/{id}': ({ scope, params }) => {
    if (skins(scope).get(params.id).isSpec) refuse('内置皮肤不能删除')
    skins(scope).remove(params.id)
  },

  // The theme in use restyles the default skin.
  'GET /api/v1/ec/theme/list': ({ scope }) =>
    themes(scope)
      .all()
      .map((theme) => (theme.applied ? { ...theme, themeCode: DEFAULT_SKIN } : theme)),
  'POST /api/v1/ec/theme': addTo(themes, { applied: false, coverUrl: '' }),
  'PUT /api/v1/ec/theme/apply': ({ scope, body }) => {
    const applied = themes(scope).get(body().id)
    for (const theme of themes(scope).all()) theme.applied = theme === applied
  },
  'PUT /api/v1/ec/theme/{id}': ({ scope, params, body }) =>
    themes(scope).change(params.id, { coverUrl: '', ...body<Partial<VisitorTheme>>() }),
  'DELETE /api/v1/ec/theme/{id}': removeFrom(themes),

  'GET /api/v1/ec/welcome/marquee': marquee,
  'GET /api/v1/ec/welcome/admin/list': pageOf(welcomeTexts, {
    search: ['content'],
    only: ({ type }, { query }) => !query.textType || type === query.textType,
    order: inOrder,
    view: (text) => ({
      ...text,
      typeDesc: WELCOME_TEXT_TYPES[text.type],
      withNickname: namesVisitor(text),
    }),
  }),
  'POST /api/v1/ec/welcome/admin/save': ({ scope, body }) => {
    const { id, ...text } = body<Partial<WelcomeText>>()
    if (!text.content?.trim()) refuse('请填写文案内容')
    if (id) welcomeTexts(scope).change(id, text)
    else welcomeTexts(scope).add(text)
  },
  'PUT /api/v1/ec/welcome/admin/status': ({ scope, body }) => {
    const { id, status } = body<{ id: number; status: number }>()
    welcomeTexts(scope).change(id, { status: status ? 1 : 0 })
  },
  'DELETE /api/v1/ec/welcome/admin/{id}': removeFrom(welcomeTexts),

  'GET /api/v1/ec/module/list': (call) => allModules(call).filter(({ status }) => status === 1),
  'GET /api/v1/ec/module/grid-size': () => 10,
  'GET /api/v1/ec/module/admin/list': allModules,
  'POST /api/v1/ec/module/save': saveModule,
  'POST /api/v1/ec/module/toggle': ({ scope, body }) => {
    const { id, status } = body<{ id: number; status: number }>()
    modules(scope).change(id, { status: status ? 1 : 0 })
  },
  'POST /api/v1/ec/module/sort': (call) => {
    const { rows } = call.body<{ rows: Array<{ id: number; sortOrder: number }> }>()
    for (const { id, sortOrder } of rows) modules(call.scope).change(id, { sortOrder })
    return allModules(call)
  },
  'POST /api/v1/ec/module/delete': ({ scope, body }) => modules(scope).remove(body().id),
}
