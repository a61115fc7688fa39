/** What the platform publishes about itself. */
export const RULE_CATEGORIES = {
  ORDER: '购票规则',
  REFUND: '退改规则',
  ENTRY: '入园须知',
  VIP: '会员权益',
  PRIVACY: '隐私政策',
  COMPLAINT: '投诉处理',
  OTHER: '其它',
} as const
export type RuleCategory = keyof typeof RULE_CATEGORIES

/** A rule as visitors read it. */
export interface RuleArticle {
  id: number
  category: RuleCategory
  categoryText?: string
  title: string
  summary?: string
  /** Paragraphs; the office's list leaves them out. */
  content?: string
  version?: string
  effectiveDate?: string
}

/** A rule as the office keeps it. */
export interface AdminRule extends RuleArticle {
  ruleCode: string
  sortOrder?: number
  /** 1: visitors see it. */
  status?: number
}

/** The whole rule; an empty `id` asks for a new one. */
export interface RuleWrite extends Required<Omit<AdminRule, 'id' | 'categoryText'>> {
  id: number | ''
}

export interface RuleListReply {
  items?: RuleArticle[]
  /** With the number of published rules, in the order of their display. */
  categories?: Array<{ code: string; text: string; count: number }>
}

export interface CompanyQualification {
  name: string
  no: string
  issuer: string
  validUntil: string
  /** A picture's address, typed by hand. */
  url: string
}

export interface CompanyHonor {
  year: string
  title: string
  desc: string
}

/** What the company says of itself in plain texts. */
export interface CompanyFacts {
  companyName: string
  shortName: string
  intro: string
  logoUrl: string
  coverUrl: string
  address: string
  contactPhone: string
  contactEmail: string
  website: string
  creditCode: string
  legalPerson: string
  registeredCapital: string
  establishedDate: string
  businessScope: string
  licenseUrl: string
}

export interface CompanyProfile extends Partial<CompanyFacts> {
  id?: number
  qualList?: CompanyQualification[]
  honorList?: CompanyHonor[]
  updateTime?: string
}

/** Its lists travel as JSON texts. */
export interface CompanyWrite extends Omit<CompanyFacts, 'establishedDate'> {
  id?: number
  establishedDate?: string
  qualJson: string
  honorJson: string
}
