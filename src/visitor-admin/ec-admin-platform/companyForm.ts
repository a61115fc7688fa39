/*
 * Turns a company profile into a form and the form into a write request. formOf fills gaps with
 * empty strings and copies both lists, so editing leaves the loaded profile unchanged. writeOf
 * sends the lists as JSON strings and skips unnamed lines, while the form keeps them.
 */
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

/**
 * Returns a new object at each call, so added lines don't share state. Until it has a name,
 * writeOf skips it.
 */
export const newQualification = (): CompanyQualification => ({
  name: '',
  no: '',
  issuer: '',
  validUntil: '',
  url: '',
})
/**
 * Skipped by writeOf in the same way while its title is blank.
 */
export const newHonour = (): CompanyHonor => ({ year: '', title: '', desc: '' })

/** Copies the lines, because the form changes them. */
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

/** Leaves out lines whose `nameField` is empty. */
const linesAsJson = <Line extends object>(lines: Line[], nameField: keyof Line): string =>
  JSON.stringify(lines.filter((line) => String(line[nameField] ?? '').trim()))

/**
 * An empty date or id becomes undefined, but other empty texts are sent as they are, so a cleared
 * field reaches the service. Qualifications named A and two spaces give a qualJson with A alone.
 */
export const writeOf = (
  { qualList, honorList, establishedDate, ...facts }: CompanyForm,
  id: CompanyProfile['id'],
): CompanyWrite => ({
  ...facts,
  id: id || undefined,
  establishedDate: establishedDate || undefined,
  qualJson: linesAsJson(qualList, 'name'),
  honorJson: linesAsJson(honorList, 'title'),
})
