/** The address of the simulated weather and place name services. The client gets it with its settings. */
export const OUTSIDE_PATH = '/api/v1/outside'
