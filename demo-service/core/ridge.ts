export interface Fit {
  weights: number[]
  offset: number
  /** Mean error over the samples themselves. */
  mae: number
  /** Mean error when each sample is judged by a fit without it. */
  looMae: number
  r2: number
}

const dot = (a: number[], b: number[]) => a.reduce((sum, value, at) => sum + value * b[at]!, 0)

const mean = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / values.length

/** For a symmetric matrix with a penalty on its diagonal, which needs no search for a pivot. */
function inverse(matrix: number[][]): number[][] {
  const rows = matrix.map((row, at) => [...row, ...row.map((_, column) => (column === at ? 1 : 0))])
  rows.forEach((row, at) => {
    const pivot = row[at]!
    row.forEach((value, column) => (row[column] = value / pivot))
    for (const other of rows) {
      if (other === row) continue
      const factor = other[at]!
      other.forEach((value, column) => (other[column] = value - factor * row[column]!))
    }
  })
  return rows.map((row) => row.slice(matrix.length))
}

/** Weights for a sum that comes close to the scores; the penalty keeps them small where the samples say little. */
export function ridge(samples: number[][], scores: number[], penalty = 0.05): Fit {
  const inputs = samples.map((features) => [...features, 1])
  const columns = inputs[0]!.map((_, at) => inputs.map((row) => row[at]!))
  const solver = inverse(columns.map((a, i) => columns.map((b, j) => dot(a, b) + (i === j ? penalty : 0))))
  const moments = columns.map((column) => dot(column, scores))
  const solution = solver.map((row) => dot(row, moments))

  const errors = inputs.map((row, at) => scores[at]! - dot(row, solution))
  const unseen = inputs.map((row, at) => {
    const pull = dot(
      row,
      solver.map((line) => dot(line, row)),
    )
    return errors[at]! / (1 - pull)
  })
  const middle = mean(scores)
  const spread = scores.reduce((sum, score) => sum + (score - middle) ** 2, 0)
  return {
    weights: solution.slice(0, -1),
    offset: solution.at(-1)!,
    mae: mean(errors.map(Math.abs)),
    looMae: mean(unseen.map(Math.abs)),
    r2: spread ? 1 - dot(errors, errors) / spread : 0,
  }
}
