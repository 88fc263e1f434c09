/** One of those who share something: what he has had of it lately, and what waits for him. */
interface Member<T> {
  used: number
  /** He has something waiting, or his turn is not over. */
  isWaiting: boolean
  readonly content: T
}

/** Idle members are forgotten when there are more than this. */
const MIN_KEPT = 1000

/** The weight of new costs begins again at 1 when it gets so large. */
const MAX_WEIGHT = 1e9

/** Members who wait, in a heap: the one who has had least lately is the first. */
class Members<T> {
  readonly #all = new Map<string, Member<T>>()
  readonly #heap: Member<T>[] = []
  /** New costs count for more and more, which is as if the earlier ones counted for less and less. */
  #weight = 1
  #cleanAbove = MIN_KEPT

  constructor(
    readonly lately: number,
    readonly newContent: () => T,
  ) {}

  of(name: string): Member<T> {
    let member = this.#all.get(name)
    if (!member) {
      if (this.#all.size > this.#cleanAbove) this.#clean()
      member = { used: 0, isWaiting: false, content: this.newContent() }
      this.#all.set(name, member)
    }
    return member
  }

  get hasWaiting(): boolean {
    return this.#heap.length > 0
  }

  /** Whether one waits who has had less than a quarter of everything lately. */
  get hasModest(): boolean {
    return this.#heap.length > 0 && this.#heap[0].used < (this.#weight * this.lately) / 4
  }

  /** Those who need little go in the order in which they come. */
  join(member: Member<T>) {
    member.isWaiting = true
    member.used = Math.max(member.used, (this.#weight * this.lately) / 100)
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
    this.#weight *= Math.exp(Math.min(cost / this.lately, 10))
    member.used += cost * this.#weight
    member.isWaiting = hasMore
    if (hasMore) this.#push(member)
    if (this.#weight < MAX_WEIGHT) return
    for (const other of this.#all.values()) other.used /= this.#weight
    this.#weight = 1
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

  /** Who has had next to nothing lately may begin anew. */
  #clean() {
    for (const [name, { used, isWaiting }] of this.#all)
      if (!isWaiting && used <= this.#weight) this.#all.delete(name)
    this.#cleanAbove = Math.max(MIN_KEPT, 2 * this.#all.size)
  }
}

/**
 * Shares something scarce: who has had least of it lately goes next, first among addresses, then among the players of
 * one. So whoever needs little waits for nobody's turn but the one that has begun. A player without a login has the empty
 * name.
 */
export class FairQueue<T> {
  readonly #addresses: Members<Members<T[]>>
  /** Whose turn it is. */
  #address: Member<Members<T[]>> | undefined
  #player: Member<T[]> | undefined

  /** `lately`: an earlier cost counts for e times less after all have used so much. */
  constructor(lately: number) {
    this.#addresses = new Members(lately, () => new Members<T[]>(lately, () => []))
  }

  add(address: string, player: string, item: T) {
    const group = this.#addresses.of(address)
    const own = group.content.of(player)
    own.content.push(item)
    if (!own.isWaiting) group.content.join(own)
    if (!group.isWaiting) this.#addresses.join(group)
  }

  /** Whether an address waits that has had little. */
  get hasModest(): boolean {
    return this.#addresses.hasModest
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
