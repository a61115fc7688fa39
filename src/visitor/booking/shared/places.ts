/** What is typed to book places on a show or a line; empty each time the form opens. */
export const emptyPlaces = () => ({ qty: 1, contactName: '', phone: '', remark: '' })

export type PlacesForm = ReturnType<typeof emptyPlaces>
