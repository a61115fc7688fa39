/*
 * Removes the ticket types, or the scenic areas as well, before the client opens, and checks where
 * the link in the first setup step points.
 */
import { expect, it } from 'vitest'
import { openClient, screen } from '#testing'
import { scenicAreas } from '#demo/scenic/scenicAreas'
import type { Scope } from '#demo/core/world'
import { ticketTypes } from '#demo/tickets/ticketTypes'

const clearTypes = (scope: Scope) =>
  ticketTypes(scope)
    .all()
    .forEach(({ ticketTypeId }) => ticketTypes(scope).remove(ticketTypeId))

function clear(scope: Scope): void {
  clearTypes(scope)
  for (const { scenicId } of scenicAreas(scope).all()) scenicAreas(scope).remove(scenicId)
}

// The stock page appears twice because its first step depends on what is missing: without scenic
// areas it is the scenic profile, with areas but no ticket types it is the type settings.
it.each([
  ['/admin/ticket/mode', clear, '景区管理', '/admin/scenic/profile'],
  ['/admin/ticket/stock', clear, '景区管理', '/admin/scenic/profile'],
  ['/admin/ticket/stock', clearTypes, '票型设置', '/admin/ticket/type'],
])('leads a new park from %s to the first setup step', async (path, empty, page, to) => {
  await openClient(path, {
    as: 'manager',
    prepare: ({ service }) => empty(service.world.tenant(1)),
  })
  const link = await screen.findByText(page, { selector: '.first-step a' })
  expect(link.getAttribute('href')).toBe(to)
})
