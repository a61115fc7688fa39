import type {
  CompanyFacts,
  CompanyHonor,
  CompanyProfile,
  CompanyQualification,
  CompanyWrite,
} from '@/core/records/ec/platformInfo'

export interface CompanyForm extends CompanyFacts {
  qualList: CompanyQualification[]
  honorList: CompanyHonor[]
}

export const newQualification = (): CompanyQualification => ({
  name: '',
  no: '',
  issuer: '',
  validUntil: '',
  url: '',
})
export const newHonour = (): CompanyHonor => ({ year: '', title: '', desc: '' })

/** The form edits lines of its own. */
const copyOf = <Line extends object>(lines: Line[] | null | undefined): Line[] =>
  Array.isArray(lines) ? lines.map((line) => ({ ...line })) : []

export const formOf = (profile: CompanyProfile): CompanyForm => ({
  companyName: profile.companyName ?? '',
  shortName: profile.shortName ?? '',
  creditCode: profile.creditCode ?? '',
  legalPerson: profile.legalPerson ?? '',
  registeredCapital: profile.registeredCapital ?? '',
  establishedDate: profile.establishedDate ?? '',
  contactPhone: profile.contactPhone ?? '',
  contactEmail: profile.contactEmail ?? '',
  website: profile.website ?? '',
  address: profile.address ?? '',
  businessScope: profile.businessScope ?? '',
  intro: profile.intro ?? '',
  coverUrl: profile.coverUrl ?? '',
  logoUrl: profile.logoUrl ?? '',
  licenseUrl: profile.licenseUrl ?? '',
  qualList: copyOf(profile.qualList),
  honorList: copyOf(profile.honorList),
})

/** A line without its name counts as not filled in. */
const linesOf = <Line extends object>(lines: Line[], name: keyof Line): string =>
  JSON.stringify(lines.filter((line) => String(line[name] ?? '').trim()))

export const writeOf = (
  { qualList, honorList, establishedDate, ...facts }: CompanyForm,
  id: CompanyProfile['id'],
): CompanyWrite => ({
  ...facts,
  ...(id && { id }),
  ...(establishedDate && { establishedDate }),
  qualJson: linesOf(qualList, 'name'),
  honorJson: linesOf(honorList, 'title'),
})
