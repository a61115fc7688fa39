/** The rows of a reply that is a page in one service and a bare list in another. */
export const pageRows = <Row>(
  reply: Row[] | { rows?: Row[] | null; total?: number } | null | undefined,
): Row[] => (Array.isArray(reply) ? reply : (reply?.rows ?? []))
