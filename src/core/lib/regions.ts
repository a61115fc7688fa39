import lines from './regions.json'

/** A province with its short name, like "浙江", and the full names of its cities, like "杭州市". */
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
