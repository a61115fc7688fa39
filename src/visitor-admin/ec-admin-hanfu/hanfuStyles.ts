/*
 * Describes costume styles to the shared catalogue: `formOf` fills the form from a record or with
 * starting values, `writeOf` prepares the form for the service, and the API calls load and change
 * the records.
 */
import { ecHanfuApi } from '@/core/api/ec/costumes'
import { withoutEmptyFields } from '@/core/lib/query'
import type { HanfuStyle, HanfuStyleWrite } from '@/core/records/ec/costumes'
import type { Catalogue } from '../shared/catalogue'

/**
 * `??` keeps a price, deposit or stock of 0, whereas `||` also replaces an empty category.
 */
const formOf = (style?: HanfuStyle) => ({
  name: style?.name ?? '',
  category: style?.category || 'FEMALE',
  hotLevel: style?.hotLevel ?? '',
  price: style?.price ?? 68,
  deposit: style?.deposit ?? 200,
  stock: style?.stock ?? 10,
  status: style?.status ?? 1,
  coverImage: style?.coverImage ?? '',
  intro: style?.intro ?? '',
})

type StyleForm = ReturnType<typeof formOf>

/** Empty texts are left out. */
const writeOf = ({ hotLevel, coverImage, intro, ...form }: StyleForm): HanfuStyleWrite => ({
  ...form,
  name: form.name.trim(),
  ...withoutEmptyFields({ hotLevel, coverImage, intro }),
})

export const hanfuStyles: Catalogue<HanfuStyle, StyleForm, HanfuStyleWrite> = {
  recordName: '款式',
  idOf: ({ hanfuId }) => hanfuId,
  formOf,
  writeOf,
  // Passes on just these named filters, so other fields of the query don't reach the service.
  page: ({ page, size, keyword, category, status }) =>
    ecHanfuApi.managePage({ page, size, keyword, category, status }),
  create: ecHanfuApi.create,
  update: ecHanfuApi.update,
  remove: ecHanfuApi.remove,
}
