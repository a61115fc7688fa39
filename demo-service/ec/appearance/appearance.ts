/*
 * Serves the look of the visitor app: skins, colour themes, welcome texts and home page modules.
 * Each has public endpoints for visitors and management endpoints behind a permission of its own,
 * and both work on the same tables, so an office change shows in the next visitor request. Simple
 * edits are built from shared list helpers and field readers, while functions here handle the
 * cases with extra rules. A skin reaches visitors only if it is both active and enabled for them,
 * and a theme recolours the default skin instead of replacing it.
 */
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
import { saveFile } from '../../core/files'
import {
  codeIn,
  flag,
  objectOf,
  id,
  arrayOf,
  matching,
  oneOf,
  optional,
  withMessage,
  sentAs,
  text,
  integer,
  type Fields,
} from '../../core/input'
import {
  addTo,
  asAdded,
  by,
  changeIn,
  listOf,
  recordFrom,
  pageOf,
  removeFrom,
  saveIn,
} from '../../core/lists'
import { refuse } from '../../core/refusal'
import { perScope } from '../../core/world'
import { broadcastComfort, recordBroadcast } from '../comfort/broadcast'
import { categories } from '../products/productBook'
import { DEFAULT_SKIN, modules, newModule, newSkin, skins, themes, welcomeTexts } from './looks'

const inOrder = by('sortOrder')
const colour = withMessage('颜色应为 # 加六位十六进制数，如 #0d9488', matching(/^#[0-9a-f]{6}$/i))

/** The code of the skin that each signed-in visitor has chosen. */
const chosenSkins = perScope(() => new Map<number, string>())

/** A choice counts only for its visitor, and only while the skin is offered. */
function offeredSkins({ scope, caller }: Call): OfferedSkin[] {
  const offered = skins(scope)
    .where((skin) => skin.status === 1 && skin.cEndEnabled === 1)
    .sort(inOrder)
  // For guests this is undefined, which matches no skin, so they go on to the default.
  const chosenCode = caller && chosenSkins(scope).get(caller.userId)
  // Falls back from the visitor's choice to the default skin, then to the first in order, since
  // the office can withdraw the default as well. With nothing offered, the result is an empty
  // list.
  const inUse =
    offered.find(({ code }) => code === chosenCode) ??
    offered.find(({ code }) => code === DEFAULT_SKIN) ??
    offered[0]
  return offered.map((skin) => {
    const { code, name, primary, secondary, coverImage, bgImage } = skin
    return { code, name, primary, secondary, coverImage, bgImage, current: skin === inUse }
  })
}

function chooseSkin(call: Call): void {
  const { code } = call.read({ code: text(40) })
  // Uses the same list that visitors see, so a skin that is inactive or withdrawn can't be chosen
  // by sending its code.
  if (!offeredSkins(call).some((skin) => skin.code === code)) refuse('该皮肤未上架')
  // Guests get a normal reply, but nothing is stored, because there is no user id to store it
  // under. A stored code stays when its skin is withdrawn and counts again once the skin is back.
  if (call.caller) chosenSkins(call).set(call.caller.userId, code)
}

async function uploadSkin(call: Call) {
  // Fields are read before the files are saved, so a missing name is refused without leaving a
  // picture behind.
  const fields = call.read({
    name: withMessage('请填写皮肤名称，最多 30 个字', text(30)),
    remark: optional(text(200), ''),
  })
  const cover = await saveFile(call, ['picture'], { field: 'cover' })
  // The background is optional and is saved only if the form has one. The cover is saved in any
  // case.
  const background = call.form.get('bg') ? await saveFile(call, ['picture'], { field: 'bg' }) : undefined
  const skin = skins(call).add({
    ...newSkin,
    ...fields,
    primary: '#2E8B6F',
    secondary: '#A8D5BA',
    coverImage: cover.url,
    bgImage: background?.url ?? '',
  })
  // The code contains the id, which exists only after adding: id 7 gives "SKIN_7". This relies on
  // add returning the stored record.
  skin.code = `SKIN_${skin.id}`
  return { tip: '皮肤已上传。演示服务不提取主色，请在「编辑」中设定后再上架' }
}

/**
 * Lists what an edit may change. The code, the source and the built-in mark are absent, so values
 * sent for them have no effect.
 */
const skin: Fields<SkinWrite> = {
  name: withMessage('请填写皮肤名称，最多 30 个字', text(30)),
  primary: colour,
  secondary: colour,
  sortOrder: integer(0, 999),
  status: flag,
  cEndEnabled: flag,
  remark: optional(text(200), ''),
}

function removeSkin(call: Call): void {
  // The default skin is a built-in one, so this also keeps the record that a theme recolours.
  if (recordFrom(skins, call).isSpec) refuse('内置皮肤不能删除')
  skins(call).remove(call.params.id)
}

const theme = { name: text(40), primaryColor: colour, coverUrl: optional(text(300), '') }

function applyTheme(call: Call): void {
  const applied = recordFrom(themes, call)
  // Sets the flag on every theme, not just the chosen one, so that at most one is in use. The
  // lookup above comes first, so an unknown id leaves the current theme applied.
  for (const one of themes(call).all()) one.applied = one === applied
}

/** The theme in use changes all colours of the default skin that are derived from its main colour. */
function themeView(one: VisitorTheme): VisitorTheme {
  // Other themes go out as stored. The applied one is returned as an extended copy, so the derived
  // colours are never saved and follow a later change of the main colour.
  if (!one.applied) return one
  const secondaryColor = mixColor(one.primaryColor, 0.55)
  const { primaryDark, headerBg, bg } = shadesOf(one.primaryColor, secondaryColor)
  const variables = { '--ec-primary-dark': primaryDark, '--ec-header-bg': headerBg, '--ec-brand-bg': bg }
  return { ...one, themeCode: DEFAULT_SKIN, secondaryColor, cssVarsJson: JSON.stringify(variables) }
}

const namesVisitor = ({ content }: WelcomeText) => content.includes('{nickname}')

/**
 * Both conditions are needed: the office can put the placeholder into a text without marking it as
 * for signed-in visitors.
 */
const isForGuests = (text: WelcomeText) => !text.loginOnly && !namesVisitor(text)

/** Updates the comfort rating in the texts first. */
function currentTexts(call: Call) {
  // The marquee and the office list both read the texts through here, so the office sees the same
  // rating as visitors.
  broadcastComfort(call.scope)
  return welcomeTexts(call)
}

/** Guests get no texts with a placeholder for their name. */
function marquee(call: Call) {
  const { caller } = call
  // Uses the username if there is no real name. Guests have neither, but their texts contain no
  // placeholder to fill.
  const name = caller?.realName || caller?.username || ''
  const items = currentTexts(call)
    .where((text) => text.status === 1 && (!!caller || isForGuests(text)))
    .sort(inOrder)
    .map(({ content, type }) => ({ content: content.replaceAll('{nickname}', name), type }))
  // Records the texts as shown, after filtering and with the name filled in.
  recordBroadcast(call, items)
  return { items, logged: !!caller }
}

const welcomeText: Fields<WelcomeTextWrite> = {
  content: withMessage('请填写文案内容', text(200)),
  type: oneOf(WELCOME_TEXT_TYPES),
  loginOnly: flag,
  sortOrder: integer(0, 9999),
  status: flag,
}

/**
 * The status is left out because it has its own endpoint, and the module key because it is read
 * only when a module is created.
 */
const homeModule: Fields<Omit<HomeModule, 'id' | 'moduleKey' | 'status'>> = {
  moduleName: withMessage('请填模块名称，最多 8 个字', text(8)),
  icon: withMessage('请选择图标', text(40)),
  iconColor: colour,
  sortOrder: integer(0, 999),
  jumpType: oneOf(MODULE_JUMP_TYPES),
  jumpTarget: optional(text(300), ''),
  categoryCode: optional(codeIn(categories), ''),
  ownerType: oneOf(MODULE_OWNER_TYPES),
  priceControl: oneOf(PRICE_CONTROL_TYPES),
  remark: optional(text(120), ''),
}

const moduleKey = withMessage('模块编码只能用小写字母、数字和下划线', matching(/^[a-z0-9_]{1,40}$/))

/** Visitors' browsers open the target, so it must be a page of the client or an http(s) address. */
function checkTarget({ jumpType, jumpTarget }: Pick<HomeModule, 'jumpType' | 'jumpTarget'>): void {
  // The second argument stands for the client's own origin. Testing the resolved link instead of
  // the raw target matters for "//elsewhere.example/", which begins with a slash but leads to
  // another host.
  const link = safeLink(jumpTarget, 'http://own.invalid')
  if (jumpType === 'PAGE' && !link?.startsWith('/')) refuse('页面路由应以 / 开头，如 /ec/h5/hanfu')
  if (jumpType === 'URL' && !link) refuse('外链地址应以 http:// 或 https:// 开头')
}

/** The code of a module is set once and can't be changed. */
function saveModule(call: Call) {
  const table = modules(call)
  const fields = call.read(homeModule)
  checkTarget(fields)
  // With an id, the module is changed and a key in the request is not even read. Without one, the
  // key is required and must be unused.
  if (call.input.id) return table.change(call.input.id, fields)
  const key = call.read({ moduleKey })
  if (table.where((one) => one.moduleKey === key.moduleKey).length) refuse('模块编码已被使用')
  // The defaults come first so that the sent fields override them. They supply the status, which
  // makes a new module visible at once.
  return table.add({ ...newModule, ...fields, ...key })
}

function sortModules(call: Call) {
  const { rows } = call.read({ rows: arrayOf(objectOf({ id, sortOrder: integer(0, 999) })) })
  // Looks all modules up first, so that a missing one leaves the order unchanged.
  for (const row of rows) modules(call).get(row.id)
  for (const row of rows) modules(call).change(row.id, row)
  // Replies with the whole list in its new order, including modules that were not among the rows.
  return allModules(call)
}

/**
 * Serves as an endpoint and as the reply to sorting. The function above may refer to it because it
 * runs only when a request arrives.
 */
const allModules = listOf(modules, { order: inOrder })

/**
 * Handlers under guests can run without a caller and have to cope with that. The other groups each
 * name the permission they need.
 */
export const appearanceArea: Area = {
  ...guests({
    'GET /api/v1/ec/skin/list': offeredSkins,
    'PUT /api/v1/ec/skin/apply': chooseSkin,
    'GET /api/v1/ec/theme/list': listOf(themes, { order: asAdded, view: themeView }),
    'GET /api/v1/ec/welcome/marquee': marquee,
    'GET /api/v1/ec/module/list': listOf(modules, { only: ({ status }) => status === 1, order: inOrder }),
  }),
  ...allow('ec:skin:manage', {
    'GET /api/v1/ec/skin/admin/list': pageOf(skins, {
      search: ['name', 'code'],
      filterBy: ['skinSource'],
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
      // Without a textType in the query, texts of all types are listed.
      only: ({ type }, { query }) => !query.textType || type === query.textType,
      order: inOrder,
      // The type's label and the nickname mark are worked out for each reply and are not part of
      // the stored text.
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
