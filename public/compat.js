/*
 * Runs before the application and passes through no build step. Terminals embed browser engines
 * that are years behind an office browser: the build lowers the syntax to its target, and this file
 * supplies what the compiler lets this client call and such an engine lacks. Plain ES5 only.
 */
;(function () {
  // An engine that can't read the application draws nothing.
  addEventListener('load', function () {
    var app = document.getElementById('app')
    if (!app.firstChild) app.textContent = '页面没有打开。请升级浏览器，或检查网络后刷新。'
  })

  function add(owner, name, value) {
    if (owner && !owner[name]) {
      Object.defineProperty(owner, name, { value: value, writable: true, configurable: true })
    }
  }

  add(Object, 'hasOwn', function (object, key) {
    return Object.prototype.hasOwnProperty.call(object, key)
  })

  function at(index) {
    var position = Math.trunc(index) || 0
    return this[position < 0 ? this.length + position : position]
  }
  add(Array.prototype, 'at', at)
  add(Object.getPrototypeOf(Uint8Array.prototype), 'at', at)
  add(String.prototype, 'at', function (index) {
    return at.call(String(this), index)
  })

  add(String.prototype, 'replaceAll', function (found, other) {
    var all = found instanceof RegExp ? found : RegExp(found.replace(/\W/g, '\\$&'), 'g')
    return this.replace(all, other)
  })

  add(Array.prototype, 'findLastIndex', function (test, self) {
    for (var i = this.length - 1; i >= 0; i--) if (test.call(self, this[i], i, this)) return i
    return -1
  })
  add(Array.prototype, 'findLast', function (test, self) {
    return this[this.findLastIndex(test, self)]
  })

  add(Array.prototype, 'toSorted', function (compare) {
    return Array.from(this).sort(compare)
  })
  add(Array.prototype, 'toReversed', function () {
    return Array.from(this).reverse()
  })
  add(Array.prototype, 'toSpliced', function () {
    var copy = Array.from(this)
    copy.splice.apply(copy, arguments)
    return copy
  })
  add(Array.prototype, 'with', function (index, value) {
    var copy = Array.from(this)
    var position = Math.trunc(index) || 0
    if (position < 0) position += copy.length
    if (position < 0 || position >= copy.length) throw new RangeError('Invalid index : ' + index)
    copy[position] = value
    return copy
  })

  // Copies what forms and records are made of; anything else, a file for example, stays itself.
  add(window, 'structuredClone', function clone(value) {
    if (Array.isArray(value)) return value.map(clone)
    if (value instanceof Date) return new Date(value)
    if (Object.prototype.toString.call(value) !== '[object Object]') return value
    return Object.keys(value).reduce(function (copy, key) {
      copy[key] = clone(value[key])
      return copy
    }, {})
  })

  add(window.AbortSignal, 'timeout', function (milliseconds) {
    var controller = new AbortController()
    setTimeout(function () {
      controller.abort()
    }, milliseconds)
    return controller.signal
  })
})()
