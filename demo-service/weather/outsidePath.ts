/** Where the client's settings say that the outside hosts are. */
export const OUTSIDE_PATH = '/api/v1/outside'
