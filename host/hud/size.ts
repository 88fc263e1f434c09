/** A length as it follows from width and height of the parent. */
export type SizeRule = (fw: number, fh: number) => number

/** Reads "FW/2+10", "FH-360--20", "(FW-500)/2" or "80"; null for any other text. */
export function readSize(text: string): SizeRule | null {
  // Blanks drop out, while any other unknown character stays as a part of its own, so that "80px"
  // fails in `value` or at the end and is not read as 80.
  const parts = text.match(/FW|FH|\d+\.?\d*|\.\d+|[-+*/()]|[^\s]/g) ?? []
  let at = 0

  const value = (): SizeRule | null => {
    const part = parts[at++]
    if (part === 'FW') return fw => fw
    if (part === 'FH') return (_, fh) => fh
    if (part === '-' || part === '+') {
      const inner = value()
      // A sign takes just the next value, so "FH-360--20" subtracts -20 and gives FH - 340.
      return inner && (part === '-' ? (fw, fh) => -inner(fw, fh) : inner)
    }
    if (part === '(') {
      const inner = sum()
      return parts[at++] === ')' ? inner : null
    }
    const number = Number(part)
    return part === undefined || Number.isNaN(number) ? null : () => number
  }
  const chain = (next: () => SizeRule | null, signs: string): SizeRule | null => {
    let left = next()
    while (left && at < parts.length && signs.includes(parts[at])) {
      const sign = parts[at++]
      // The new rule must hold the old one by a constant: through `left`, which is reassigned, it
      // would call itself forever. Chains group from the left: "100-20-5" is 75.
      const a = left
      const b = next()
      if (!b) return null
      if (sign === '+') left = (fw, fh) => a(fw, fh) + b(fw, fh)
      else if (sign === '-') left = (fw, fh) => a(fw, fh) - b(fw, fh)
      else if (sign === '*') left = (fw, fh) => a(fw, fh) * b(fw, fh)
      else left = (fw, fh) => a(fw, fh) / b(fw, fh)
    }
    return left
  }
  const product = () => chain(value, '*/')
  const sum = () => chain(product, '+-')

  const rule = sum()
  // Parts left over, as in "80)", make the text invalid.
  return at === parts.length ? rule : null
}
