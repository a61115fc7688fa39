/*
 * Builds the first records of the tenant table: one written out in full and the rest from short
 * lines. Dates are counted from the current day of the scope, so a tenant with 21 days left has 21
 * days left whenever the data is built. `tenantSeeds` finally sets `openedAs`, `locked` and `stop`
 * on each record, so neither builder has to supply them.
 */
import { people } from '../accounts/people'
import { DEMO_TENANT_ID, type Scope } from '../core/world'
import { productModules } from './productModules'
import type { Tenant } from './tenantBook'
import { initialsOf, regionCodeOf } from './tenantCodes'

/** `modules` is the number of modules, from the start of the catalogue. */
type Line = [
  name: string,
  scenicType: string,
  industry: string,
  province: string,
  city: string,
  contact: string,
  phone: string,
  daysLeft: number,
  feeYuan: number,
  modules: number,
]

/**
 * The name of the line with -6 days is repeated in `tenantSeeds`, which locks that tenant by its
 * name, so both must be changed together. New lines belong at the end, since ids and codes come
 * from the position.
 */
const LINES: Line[] = [
  ['雾栖山风景区', 'nature', 'scenic', '浙江', '丽水市', '阮主任', '13905780021', 21, 68_000, 4],
  ['临澜古城', 'ancient_town', 'scenic', '江苏', '苏州市', '顾经理', '13805120033', 214, 96_000, 9],
  ['青岫岩画遗址公园', 'relic', 'scenic', '宁夏', '中卫市', '马科长', '13709550017', 88, 36_000, 1],
  ['汀兰湿地公园', 'nature', 'park', '江西', '九江市', '熊主任', '13607920045', 301, 42_000, 3],
  ['海风谷乐园', 'playground', 'park', '福建', '厦门市', '叶经理', '13859200061', 150, 128_000, 8],
  ['砚湖美术馆', 'museum', 'museum', '安徽', '黄山市', '程馆长', '13505590018', 45, 18_000, 1],
  ['灯影巷历史街区', 'block', 'scenic', '四川', '成都市', '蒋经理', '13708080092', 266, 54_000, 5],
  ['云麓大剧院', 'theater', 'theater', '湖南', '长沙市', '谭经理', '13607310056', 9, 48_000, 2],
  ['白鹭洲水乡', 'ancient_town', 'scenic', '广东', '佛山市', '梁主任', '13902830074', 330, 72_000, 6],
  ['北塬黄土地质公园', 'nature', 'scenic', '陕西', '延安市', '郝科长', '13509110029', -6, 30_000, 1],
  ['望潮海岛度假区', 'nature', 'scenic', '浙江', '舟山市', '邬经理', '13857200038', 190, 88_000, 7],
]

/**
 * Four initials and the tenant id in three digits: 临澜古城 with the id 3 becomes "LLGC003". The id
 * keeps codes apart when initials are equal.
 */
const codeOf = (name: string, at: number) => `${initialsOf(name, 4)}${String(at).padStart(3, '0')}`

/**
 * Subscribes to the whole catalogue except two modules, so a module added to the catalogue is
 * included here without a change. The administrator is found by user name, so the id follows the
 * list of people.
 */
function demoTenant(scope: Scope): Partial<Tenant> {
  return {
    tenantId: DEMO_TENANT_ID,
    tenantCode: 'CWYX',
    name: '澄湾岩汐国家地质公园',
    province: '浙江',
    city: '宁波市',
    scenicIdNo: `${regionCodeOf('浙江', '宁波市')}0001`,
    address: '浙江宁波市澄湾镇海岬路 1 号',
    scenicType: 'nature',
    industry: 'scenic',
    businessLicense: '91330200MA2CWYX01K',
    contacts: [
      { name: '沈知远', phone: '13800010002' },
      { name: '票务值班室', phone: '0574-66180000' },
    ],
    createdOn: scope.day(-330),
    expireDate: scope.day(400),
    modules: productModules.map(({ code }) => code).filter((code) => !['hotel', 'specialty'].includes(code)),
    commerce: { planCode: 'pro', expireDate: scope.day(400), openedAt: scope.day(-330) },
    terms: {
      serviceItems: ['票务系统', '电商平台', '闸机与自助机'],
      contractStart: scope.day(-330),
      contractEnd: scope.day(400),
      feeCent: 16_800_000,
      payMethod: 'offline',
      remark: '',
    },
    adminId: people.find(({ username }) => username === 'manager')?.userId,
  }
}

/**
 * Ids start at 2 because the number 0001 belongs to the demo tenant. The eleven lines take 2 to
 * 12, also as the last digits of `scenicIdNo`, so the next tenant created gets 0013.
 */
function tenantFrom(scope: Scope, line: Line, at: number): Partial<Tenant> {
  const [name, scenicType, industry, province, city, contact, phone, daysLeft, feeYuan, modules] = line
  // Each term lasts 365 days: with 21 days left it began 344 days ago, and with -6 it began 371
  // days ago.
  const startDay = scope.day(daysLeft - 365)
  const codes = productModules.slice(0, modules).map(({ code }) => code)
  // The shop depends on whether "ecommerce" is among the first modules of the catalogue, so
  // reordering the catalogue can open or close shops here.
  const sells = codes.includes('ecommerce')
  return {
    tenantId: at + 2,
    tenantCode: codeOf(name, at + 2),
    name,
    province,
    city,
    scenicIdNo: `${regionCodeOf(province, city)}${String(at + 2).padStart(4, '0')}`,
    address: `${province}${city}`,
    scenicType,
    industry,
    businessLicense: '',
    contacts: [{ name: contact, phone }],
    createdOn: startDay,
    expireDate: scope.day(daysLeft),
    modules: codes,
    commerce: sells
      ? { planCode: modules > 5 ? 'pro' : 'basic', expireDate: scope.day(daysLeft), openedAt: startDay }
      : null,
    terms: {
      serviceItems: sells ? ['票务系统', '电商平台'] : ['票务系统'],
      contractStart: startDay,
      contractEnd: scope.day(daysLeft),
      feeCent: feeYuan * 100,
      payMethod: at % 3 ? 'offline' : 'online',
      remark: '',
    },
    adminId: null,
  }
}

/** The demo tenant and the operator's other customers. Some end soon, and one is locked because its term is over. */
export const tenantSeeds = (scope: Scope): Array<Partial<Tenant>> =>
  [demoTenant(scope), ...LINES.map((line, index) => tenantFrom(scope, line, index))].map((tenant) => ({
    ...tenant,
    openedAs: tenant.name,
    locked: tenant.name === '北塬黄土地质公园',
    stop: null,
  }))
