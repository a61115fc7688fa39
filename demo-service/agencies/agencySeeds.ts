/*
 * Defines the stored form of an agency and the agencies with which the demo starts. The seeds fill
 * the agency table, and the account seeds also derive a sign-in account from each agency whose
 * code isn't already a user name. Amounts are in cents, so `300_000_00` is ¥300,000.
 */
import type { AgencyTicketGrant, AgencyWrite } from '../../src/core/records/agencies'

/** A stored agency. The used part of its credit isn't stored, but computed from its orders. */
export interface Agency extends AgencyWrite {
  id: number
  /**
   * Only an agency with status 1 can act for its users; `agencyOf` refuses others.
   */
  status: number
  licenseUrl?: string
}

/**
 * The type id 0 makes a line for all types. An agency without such a line can book only the types
 * that it lists.
 */
const priced = (id: number, ticketTypeId: number, ticketTypeName: string, settlePriceCent: number) =>
  ({
    id,
    scope: ticketTypeId ? 'SPEC' : 'ALL',
    ticketTypeId,
    ticketTypeName,
    settlePriceCent,
  }) as AgencyTicketGrant

/** The first agency belongs to the demo account `agency01`. */
export const agencySeeds: Agency[] = [
  {
    id: 1,
    name: '同行国际旅行社',
    shortCode: 'agency01',
    address: '浙江宁波市海曙区望春街道中山西路 188 号',
    legalPerson: '乔同行',
    contact: '乔同行',
    phone: '13900010008',
    settleType: 'MONTHLY',
    creditLimitCent: 300_000_00,
    remark: '长三角组团社，周末团为主',
    status: 1,
    tickets: [
      priced(1, 4, '团体票（10 人起）', 6800),
      priced(2, 1, '成人票', 9600),
      priced(3, 3, '老人 / 学生优待票', 4800),
    ],
  },
  {
    id: 2,
    name: '海岬假日旅行社',
    shortCode: 'haijia',
    address: '浙江杭州市西湖区文新街道文二西路 16 号',
    legalPerson: '江映波',
    contact: '江映波',
    phone: '13900010031',
    settleType: 'CYCLE',
    creditLimitCent: 160_000_00,
    status: 1,
    tickets: [priced(1, 0, '全类型', 7200)],
  },
  {
    id: 3,
    name: '拾光研学旅行社',
    shortCode: 'shiguang',
    address: '江苏南京市玄武区玄武门街道湖南路 9 号',
    legalPerson: '温书言',
    contact: '柳青禾',
    phone: '13900010032',
    settleType: 'REALTIME',
    creditLimitCent: 100_000_00,
    remark: '中小学研学团',
    status: 1,
    tickets: [priced(1, 2, '儿童票', 4500), priced(2, 4, '团体票（10 人起）', 7000)],
  },
]
