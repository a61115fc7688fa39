const FEW_TICKETS = 50

/** Whether what is left of a ticket is worth a warning; an unknown rest counts as none. */
export const isLow = (stockLeft: number | null | undefined): boolean => Number(stockLeft ?? 0) <= FEW_TICKETS
