/** Categories of the platform's published rules. */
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

/** A rule as visitors see it. */
export interface RuleArticle {
  id: number
  category: RuleCategory
  categoryText?: string
  title: string
  summary?: string
  /** Text with paragraphs; missing in the office's list. */
  content?: string
  version?: string
  effectiveDate?: string
}

/** A rule as the office edits it. */
export interface AdminRule extends RuleArticle {
  ruleCode: string
  sortOrder?: number
  /** 1 if visitors see it. */
  status?: number
}

/** Replaces the whole rule. An empty `id` creates a new one. */
export interface RuleWrite extends Required<Omit<AdminRule, 'id' | 'categoryText'>> {
  id: number | ''
}

export interface RuleListReply {
  items?: RuleArticle[]
  /** In display order, with the number of published rules. */
  categories?: Array<{ code: string; text: string; count: number }>
}

export interface CompanyQualification {
  name: string
  no: string
  issuer: string
  validUntil: string
  /** Address of a picture. */
  url: string
}

export interface CompanyHonor {
  year: string
  title: string
  desc: string
}

/** Text fields of the company profile. */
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

/** The lists are sent as JSON texts. */
export interface CompanyWrite extends Omit<CompanyFacts, 'establishedDate'> {
  id?: number
  establishedDate?: string
  qualJson: string
  honorJson: string
}
