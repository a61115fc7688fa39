import lines from './regions.json'

/** A province-level region by its short name, with its cities by their full names. */
export interface Region {
  name: string
  cities: string[]
}

export const regionTable: readonly Region[] = lines.map((line) => {
  const [name = '', ...cities] = line.split(' ')
  return { name, cities }
})

export const provinceNames = (): string[] => regionTable.map((region) => region.name)

export const citiesOf = (province: string): string[] =>
  regionTable.find((region) => region.name === province)?.cities ?? []
