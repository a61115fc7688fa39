/*
 * Runs before the application and passes through no build step. Terminals embed browser engines
 * that are years behind an office browser: the build lowers the syntax, and this file supplies the
 * runtime functions that the client and its libraries call and such an engine lacks.
 * Plain ES5 only.
 */
;(function () {
  function add(owner, name, value) {
    if (owner && !owner[name]) {
      Object.defineProperty(owner, name, { value: value, writable: true, configurable: true })
    }
  }

  if (typeof globalThis === 'undefined') window.globalThis = window

  add(Object, 'hasOwn', function (object, key) {
    return Object.prototype.hasOwnProperty.call(object, key)
  })
  add(Object, 'fromEntries', function (entries) {
    var result = {}
    Array.from(entries).forEach(function (entry) {
      result[entry[0]] = entry[1]
    })
    return result
  })

  function at(index) {
    var position = Math.trunc(index) || 0
    return this[position < 0 ? this.length + position : position]
  }
  add(Array.prototype, 'at', at)
  add(String.prototype, 'at', function (index) {
    return at.call(String(this), index)
  })
  add(String.prototype, 'replaceAll', function (search, replacement) {
    return search instanceof RegExp
      ? this.replace(search, replacement)
      : this.split(search).join(typeof replacement === 'function' ? replacement(search) : replacement)
  })

  add(Array.prototype, 'findLastIndex', function (test, self) {
    for (var i = this.length - 1; i >= 0; i--) if (test.call(self, this[i], i, this)) return i
    return -1
  })
  add(Array.prototype, 'findLast', function (test, self) {
    return this[this.findLastIndex(test, self)]
  })
  add(Array.prototype, 'flat', function flat(depth) {
    var left = depth === undefined ? 1 : depth
    return this.reduce(function (all, item) {
      return all.concat(Array.isArray(item) && left > 0 ? flat.call(item, left - 1) : [item])
    }, [])
  })

  add(Promise, 'allSettled', function (promises) {
    return Promise.all(
      Array.from(promises).map(function (promise) {
        return Promise.resolve(promise).then(
          function (value) {
            return { status: 'fulfilled', value: value }
          },
          function (reason) {
            return { status: 'rejected', reason: reason }
          },
        )
      }),
    )
  })

  add(Element.prototype, 'replaceChildren', function () {
    while (this.firstChild) this.removeChild(this.firstChild)
    this.append.apply(this, arguments)
  })
  if (typeof queueMicrotask === 'undefined') {
    window.queueMicrotask = function (task) {
      Promise.resolve().then(task)
    }
  }
})()
