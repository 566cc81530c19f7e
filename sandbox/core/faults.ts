import { type Static, Type } from '@sinclair/typebox';
import { pathMatches } from './paths';

/** A fault that a test orders: the first rule that matches a request is applied to it. */
export const FaultRule = Type.Object({
  method: Type.Optional(Type.String()),
  /** Below "/api"; "*" stands for anything. */
  path: Type.String(),
  /** How many requests it hits; 0: every one. */
  times: Type.Optional(Type.Integer({ minimum: 0 })),
  /** The work takes this much longer. */
  delayMs: Type.Optional(Type.Integer({ minimum: 0 })),
  /** Closes the connection without a reply, before or after the work. */
  drop: Type.Optional(Type.Union([Type.Literal('before'), Type.Literal('after')])),
  /** Answers this status without doing the work. */
  status: Type.Optional(Type.Integer({ minimum: 200, maximum: 599 })),
  body: Type.Optional(Type.Unknown()),
  /** Answers the status although the work is done, like a gateway that has lost patience. */
  afterWork: Type.Optional(Type.Boolean()),
});

export type FaultRule = Static<typeof FaultRule>;

export class Faults {
  private rules: FaultRule[] = [];

  add(rule: FaultRule): FaultRule {
    const added = { times: 1, ...rule };
    this.rules.push(added);
    return added;
  }

  list(): FaultRule[] {
    return this.rules;
  }

  /** The rule that hits this request; used up when its last hit is taken. */
  take(method: string, path: string): FaultRule | undefined {
    const rule = this.rules.find(
      (one) => (!one.method || one.method.toUpperCase() === method) && pathMatches(one.path, path),
    );
    if (rule?.times) {
      rule.times -= 1;
      if (rule.times === 0) this.rules = this.rules.filter((one) => one !== rule);
    }
    return rule;
  }

  clear(): void {
    this.rules = [];
  }
}
