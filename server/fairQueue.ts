/** One of those who share something: what he has had of it, and what waits for him. */
interface Member<T> {
  used: number
  /** He has something waiting, or his turn is not over. */
  isWaiting: boolean
  readonly content: T
}

/** Idle members are forgotten when there are more than this. */
const MIN_KEPT = 1000

/** Members who wait, in a heap: the one who has had least is the first. */
class Members<T> {
  readonly #all = new Map<string, Member<T>>()
  readonly #heap: Member<T>[] = []
  /** What somebody has had who has always waited, as each of those who wait gets the same. */
  #share = 0
  #cleanAbove = MIN_KEPT

  constructor(readonly newContent: () => T) {}

  of(name: string): Member<T> {
    let member = this.#all.get(name)
    if (!member) {
      if (this.#all.size > this.#cleanAbove) this.#clean()
      member = { used: this.#share, isWaiting: false, content: this.newContent() }
      this.#all.set(name, member)
    }
    return member
  }

  get hasWaiting(): boolean {
    return this.#heap.length > 0
  }

  /** Who was away has no claim on that time. */
  join(member: Member<T>) {
    member.isWaiting = true
    member.used = Math.max(member.used, this.#share)
    this.#push(member)
  }

  /** Takes the first out. He counts as waiting until `end`. */
  next(): Member<T> | undefined {
    const heap = this.#heap
    const first = heap[0]
    const last = heap.pop()
    if (!first || !last || last === first) return first
    let at = 0
    for (;;) {
      let below = 2 * at + 1
      if (below >= heap.length) break
      if (below + 1 < heap.length && heap[below + 1].used < heap[below].used) below++
      if (heap[below].used >= last.used) break
      heap[at] = heap[below]
      at = below
    }
    heap[at] = last
    return first
  }

  /** Ends a turn. `hasMore`: he waits for another one. */
  end(member: Member<T>, cost: number, hasMore: boolean) {
    member.used += cost
    member.isWaiting = hasMore
    this.#share += cost / (this.#heap.length + 1)
    if (hasMore) this.#push(member)
  }

  #push(member: Member<T>) {
    const heap = this.#heap
    let at = heap.length
    while (at > 0) {
      const above = (at - 1) >> 1
      if (heap[above].used <= member.used) break
      heap[at] = heap[above]
      at = above
    }
    heap[at] = member
  }

  /** Who has had no more than his share would begin with as much. */
  #clean() {
    for (const [name, { used, isWaiting }] of this.#all)
      if (!isWaiting && used <= this.#share) this.#all.delete(name)
    this.#cleanAbove = Math.max(MIN_KEPT, 2 * this.#all.size)
  }
}

/**
 * Shares something scarce: who has had least of it goes next, first among addresses, then among the players of one.
 * A player without a login has the empty name.
 */
export class FairQueue<T> {
  readonly #addresses = new Members(() => new Members<T[]>(() => []))
  /** Whose turn it is. */
  #address: Member<Members<T[]>> | undefined
  #player: Member<T[]> | undefined

  add(address: string, player: string, item: T) {
    const group = this.#addresses.of(address)
    const own = group.content.of(player)
    own.content.push(item)
    if (!own.isWaiting) group.content.join(own)
    if (!group.isWaiting) this.#addresses.join(group)
  }

  /** Begins the next turn, which `end` has to end before there is another one. */
  next(): T | undefined {
    this.#address = this.#addresses.next()
    this.#player = this.#address?.content.next()
    return this.#player?.content.shift()
  }

  /** Ends the turn, and counts what it has cost. */
  end(cost: number) {
    const [group, own] = [this.#address!, this.#player!]
    group.content.end(own, cost, own.content.length > 0)
    this.#addresses.end(group, cost, group.content.hasWaiting)
  }
}
