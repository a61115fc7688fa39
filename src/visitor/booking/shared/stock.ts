const FEW_TICKETS = 50

/** Whether only few tickets are left. Their number is then highlighted. An unknown number counts as 0. */
export const isLow = (stockLeft: number | null | undefined): boolean => Number(stockLeft ?? 0) <= FEW_TICKETS
