// Web views of cheap phones stay old for years, and these came late. The build only translates syntax.

function add(name: string, method: (this: unknown[], ...args: never[]) => unknown) {
  if (!(name in Array.prototype))
    Object.defineProperty(Array.prototype, name, { value: method, writable: true })
}

add('at', function (index: number) {
  return this[index < 0 ? this.length + index : index]
})

add('findLast', function (test: (item: unknown, index: number) => boolean) {
  for (let index = this.length - 1; index >= 0; index--) if (test(this[index], index)) return this[index]
})

// Without the property Vue writes inert="false", and that still counts as inert.
if (!('inert' in HTMLElement.prototype))
  Object.defineProperty(HTMLElement.prototype, 'inert', {
    set(this: HTMLElement, value: unknown) {
      this.toggleAttribute('inert', Boolean(value))
    },
  })
