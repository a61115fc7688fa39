import { safeLink } from '../../../src/core/lib/link'
import {
  MODULE_JUMP_TYPES,
  MODULE_OWNER_TYPES,
  PRICE_CONTROL_TYPES,
  WELCOME_TEXT_TYPES,
  type HomeModule,
  type OfferedSkin,
  type SkinWrite,
  type VisitorTheme,
  type WelcomeText,
  type WelcomeTextWrite,
} from '../../../src/core/records/ec/appearance'
import { mixColor, shadesOf } from '../../../src/core/visitorApp/shades'
import { allow, guests, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { keepFile } from '../../core/files'
import {
  codeIn,
  flag,
  group,
  id,
  many,
  matching,
  oneOf,
  optional,
  saying,
  sentAs,
  text,
  whole,
  type Fields,
} from '../../core/input'
import { addTo, asAdded, by, changeIn, listOf, named, pageOf, removeFrom, saveIn } from '../../core/kept'
import { refuse } from '../../core/refusal'
import { remembered } from '../../core/world'
import { broadcastComfort, noteBroadcast } from '../comfort/broadcast'
import { categories } from '../products/productBook'
import { DEFAULT_SKIN, modules, newModule, newSkin, skins, themes, welcomeTexts } from './looks'

const inOrder = by('sortOrder')
const colour = saying('颜色应为 # 加六位十六进制数，如 #0d9488', matching(/^#[0-9a-f]{6}$/i))

/** The skins that signed-in visitors picked. */
const pickedSkins = remembered(() => new Map<number, string>())

/** A pick counts for its visitor alone, and only as long as the skin is offered. */
function offeredSkins({ scope, caller }: Call): OfferedSkin[] {
  const offered = skins(scope)
    .where((skin) => skin.status === 1 && skin.cEndEnabled === 1)
    .sort(inOrder)
  const picked = caller && pickedSkins(scope).get(caller.userId)
  const inUse =
    offered.find(({ code }) => code === picked) ??
    offered.find(({ code }) => code === DEFAULT_SKIN) ??
    offered[0]
  return offered.map((skin) => {
    const { code, name, primary, secondary, coverImage, bgImage } = skin
    return { code, name, primary, secondary, coverImage, bgImage, current: skin === inUse }
  })
}

function pickSkin(call: Call): void {
  const { code } = call.read({ code: text(40) })
  if (!offeredSkins(call).some((skin) => skin.code === code)) refuse('该皮肤未上架')
  if (call.caller) pickedSkins(call).set(call.caller.userId, code)
}

async function uploadSkin(call: Call) {
  const given = call.read({
    name: saying('请填写皮肤名称，最多 30 个字', text(30)),
    remark: optional(text(200), ''),
  })
  const cover = await keepFile(call, ['picture'], { field: 'cover' })
  const background = call.form.get('bg') ? await keepFile(call, ['picture'], { field: 'bg' }) : undefined
  const skin = skins(call).add({
    ...newSkin,
    ...given,
    primary: '#2E8B6F',
    secondary: '#A8D5BA',
    coverImage: cover.url,
    bgImage: background?.url ?? '',
  })
  skin.code = `SKIN_${skin.id}`
  return { tip: '皮肤已上传。演示服务不提取主色，请在「编辑」中设定后再上架' }
}

const skin: Fields<SkinWrite> = {
  name: saying('请填写皮肤名称，最多 30 个字', text(30)),
  primary: colour,
  secondary: colour,
  sortOrder: whole(0, 999),
  status: flag,
  cEndEnabled: flag,
  remark: optional(text(200), ''),
}

function removeSkin(call: Call): void {
  if (named(skins, call).isSpec) refuse('内置皮肤不能删除')
  skins(call).remove(call.params.id)
}

const theme = { name: text(40), primaryColor: colour, coverUrl: optional(text(300), '') }

function applyTheme(call: Call): void {
  const applied = named(themes, call)
  for (const one of themes(call).all()) one.applied = one === applied
}

/** The theme in use restyles the default skin: all that its colour touches, not only the marks. */
function themeRow(one: VisitorTheme): VisitorTheme {
  if (!one.applied) return one
  const secondaryColor = mixColor(one.primaryColor, 0.55)
  const { primaryDark, headerBg, bg } = shadesOf(one.primaryColor, secondaryColor)
  const variables = { '--ec-primary-dark': primaryDark, '--ec-header-bg': headerBg, '--ec-brand-bg': bg }
  return { ...one, themeCode: DEFAULT_SKIN, secondaryColor, cssVarsJson: JSON.stringify(variables) }
}

const namesVisitor = ({ content }: WelcomeText) => content.includes('{nickname}')

/** The newest rating of the park is among them. */
function currentTexts(call: Call) {
  broadcastComfort(call.scope)
  return welcomeTexts(call)
}

/** A guest gets no text that would show a bare placeholder. */
function marquee(call: Call) {
  const { caller } = call
  const name = caller?.realName || caller?.username || ''
  const items = currentTexts(call)
    .where((text) => text.status === 1 && (!!caller || !(text.loginOnly || namesVisitor(text))))
    .sort(inOrder)
    .map(({ content, type }) => ({ content: content.replaceAll('{nickname}', name), type }))
  noteBroadcast(call, items)
  return { items, logged: !!caller }
}

const welcomeText: Fields<WelcomeTextWrite> = {
  content: saying('请填写文案内容', text(200)),
  type: oneOf(WELCOME_TEXT_TYPES),
  loginOnly: flag,
  sortOrder: whole(0, 9999),
  status: flag,
}

const homeModule: Fields<Omit<HomeModule, 'id' | 'moduleKey' | 'status'>> = {
  moduleName: saying('请填模块名称，最多 8 个字', text(8)),
  icon: saying('请选择图标', text(40)),
  iconColor: colour,
  sortOrder: whole(0, 999),
  jumpType: oneOf(MODULE_JUMP_TYPES),
  jumpTarget: optional(text(300), ''),
  categoryCode: optional(codeIn(categories), ''),
  ownerType: oneOf(MODULE_OWNER_TYPES),
  priceControl: oneOf(PRICE_CONTROL_TYPES),
  remark: optional(text(120), ''),
}

const moduleKey = saying('模块编码只能用小写字母、数字和下划线', matching(/^[a-z0-9_]{1,40}$/))

/** Every visitor's phone opens the target: it must be a page of the client, or one of the web. */
function checkTarget({ jumpType, jumpTarget }: Pick<HomeModule, 'jumpType' | 'jumpTarget'>): void {
  const link = safeLink(jumpTarget, 'http://own.invalid')
  if (jumpType === 'PAGE' && !link?.startsWith('/')) refuse('页面路由应以 / 开头，如 /ec/h5/hanfu')
  if (jumpType === 'URL' && !link) refuse('外链地址应以 http:// 或 https:// 开头')
}

/** A module keeps the code with which it was made. */
function saveModule(call: Call) {
  const table = modules(call)
  const fields = call.read(homeModule)
  checkTarget(fields)
  if (call.input.id) return table.change(call.input.id, fields)
  const key = call.read({ moduleKey })
  if (table.where((one) => one.moduleKey === key.moduleKey).length) refuse('模块编码已被使用')
  return table.add({ ...newModule, ...fields, ...key })
}

function sortModules(call: Call) {
  const { rows } = call.read({ rows: many(group({ id, sortOrder: whole(0, 999) })) })
  // All or none: a module that is gone leaves the others where they are.
  for (const row of rows) modules(call).get(row.id)
  for (const row of rows) modules(call).change(row.id, row)
  return allModules(call)
}

const allModules = listOf(modules, { order: inOrder })

export const appearanceArea: Area = {
  ...guests({
    'GET /api/v1/ec/skin/list': offeredSkins,
    'PUT /api/v1/ec/skin/apply': pickSkin,
    'GET /api/v1/ec/theme/list': listOf(themes, { order: asAdded, view: themeRow }),
    'GET /api/v1/ec/welcome/marquee': marquee,
    'GET /api/v1/ec/module/list': listOf(modules, { only: ({ status }) => status === 1, order: inOrder }),
  }),
  ...allow('ec:skin:manage', {
    'GET /api/v1/ec/skin/admin/list': pageOf(skins, {
      search: ['name', 'code'],
      same: ['skinSource'],
      order: inOrder,
    }),
    'POST /api/v1/ec/skin/admin/upload': uploadSkin,
    'PUT /api/v1/ec/skin/admin/toggle-c-end': changeIn(skins, { cEndEnabled: sentAs('enabled', flag) }),
    'PUT /api/v1/ec/skin/admin/{id}': changeIn(skins, skin),
    'DELETE /api/v1/ec/skin/admin/{id}': removeSkin,
  }),
  ...allow('ec:theme:manage', {
    'POST /api/v1/ec/theme': addTo(themes, theme, { applied: false }),
    'PUT /api/v1/ec/theme/apply': applyTheme,
    'PUT /api/v1/ec/theme/{id}': changeIn(themes, theme),
    'DELETE /api/v1/ec/theme/{id}': removeFrom(themes),
  }),
  ...allow('ec:welcome:manage', {
    'GET /api/v1/ec/welcome/admin/list': pageOf(currentTexts, {
      search: ['content'],
      only: ({ type }, { query }) => !query.textType || type === query.textType,
      order: inOrder,
      view: (one) => ({ ...one, typeDesc: WELCOME_TEXT_TYPES[one.type], withNickname: namesVisitor(one) }),
    }),
    'POST /api/v1/ec/welcome/admin/save': saveIn(welcomeTexts, welcomeText),
    'PUT /api/v1/ec/welcome/admin/status': changeIn(welcomeTexts, { status: flag }),
    'DELETE /api/v1/ec/welcome/admin/{id}': removeFrom(welcomeTexts),
  }),
  ...allow('ec:module:manage', {
    'GET /api/v1/ec/module/admin/list': allModules,
    'POST /api/v1/ec/module/save': saveModule,
    'POST /api/v1/ec/module/toggle': changeIn(modules, { status: flag }),
    'POST /api/v1/ec/module/sort': sortModules,
    'POST /api/v1/ec/module/delete': removeFrom(modules),
  }),
}
