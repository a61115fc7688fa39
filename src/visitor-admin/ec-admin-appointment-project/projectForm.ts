/*
 * Turns a project into the values of its form, and the form back into the body to save.
 */
import { withoutEmptyFields } from '@/core/lib/query'
import type { BookableProject, BookableProjectWrite } from '@/core/records/ec/appointments'

/**
 * With `Required`, a field added to the write type must also get a starting value in `formOf`.
 */
type ProjectForm = Required<BookableProjectWrite>

/**
 * `??` replaces only missing values, so a price of 0 stays 0 and doesn't become null.
 */
export const formOf = (project?: BookableProject): ProjectForm => ({
  name: project?.name ?? '',
  location: project?.location ?? '',
  capacity: project?.capacity ?? null,
  dailyLimit: project?.dailyLimit ?? null,
  priceYuan: project?.priceYuan ?? null,
  description: project?.description ?? '',
  hot: !!project?.hot,
})

/** Empty texts are left out; an empty number is sent as null. */
export const writeOf = ({ name, location, description, ...rest }: ProjectForm): BookableProjectWrite => ({
  ...rest,
  name: name.trim(),
  ...withoutEmptyFields({ location, description }),
})
