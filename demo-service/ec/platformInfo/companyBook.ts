/*
 * Stores the company profile that a park shows to its visitors, and seeds it with a complete
 * example. Two of its dates are relative to the current day: the food licence runs for another 540
 * days, and the last update was 26 days ago. Readers go through `profileOf`, which hides that the
 * profile sits in a list.
 */
import type { CompanyProfile } from '../../../src/core/records/ec/platformInfo'
import { sceneryOf } from '../../core/scenery'
import { records, type ScopeOrCall } from '../../core/world'

/** A park has at most one profile. */
export const companies = records<CompanyProfile>('id', (scope) => [
  {
    companyName: '宁波澄湾岩汐景区运营有限公司',
    shortName: '澄湾岩汐',
    intro: `澄湾岩汐国家地质公园坐落在东海之滨，以千层岩崖、潮音洞和十二公里潮间带闻名，由本公司负责运营与保护。

公司管理景区票务、观光接驳、科普研学和滨海步道，与当地渔村和四十余家商户共同经营，每年接待游客约六十万人次。

我们把门票收入的一部分用于岩岸修复和潮间带生物监测，结果每季度在地质博物馆公布。`,
    logoUrl: sceneryOf('澄湾岩汐标志'),
    coverUrl: sceneryOf('千层岩崖日出'),
    licenseUrl: '',
    address: '浙江宁波市澄湾镇海岬路 1 号',
    contactPhone: '0574-66180000',
    contactEmail: 'service@chengwan.example',
    website: 'https://chengwan.example',
    creditCode: '91330200MA2CWYX01K',
    legalPerson: '顾海宁',
    registeredCapital: '5000 万元人民币',
    establishedDate: '2016-04-18',
    businessScope: '游览景区管理；旅游观光接驳；科普展览与研学服务；工艺品与食品零售。',
    qualList: [
      {
        name: '国家地质公园',
        no: 'GP-2018-0417',
        issuer: '国家林业和草原局',
        validUntil: '长期',
        url: sceneryOf('国家地质公园证书'),
      },
      {
        name: '食品经营许可证',
        no: 'JY23302000041827',
        issuer: '宁波市市场监督管理局',
        validUntil: scope.day(540),
        url: '',
      },
    ],
    honorList: [
      { year: '2025', title: '省级研学旅行基地', desc: '地质博物馆与潮间带课程全年开放' },
      { year: '2023', title: '岩岸生态修复示范案例', desc: '三年恢复潮间带藻场 4.2 公顷' },
    ],
    updateTime: scope.time(-26 * 86_400_000),
  },
])

/**
 * Returns null while no profile is stored. The records themselves would accept a second profile,
 * which this function would ignore, so code that saves must look here first and change what it
 * finds.
 */
export const profileOf = (scopeOrCall: ScopeOrCall): CompanyProfile | null =>
  companies(scopeOrCall).all()[0] ?? null
