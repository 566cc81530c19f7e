import type { Device } from './device';
import type { Fate, Step, Surroundings } from './surroundings';

const never = () => new Promise<never>(() => undefined);

/** One run of the app, from its start to its end. After the end no answer reaches it any more. */
export class AppLife {
  isOver = false;

  constructor(
    private readonly device: Device,
    private readonly around: Surroundings,
  ) {}

  end(): void {
    this.isOver = true;
    for (const step of this.around.steps.filter(({ device }) => device === this.device)) void step.go('lost');
  }

  whileItLasts = (run: () => void) => () => {
    if (!this.isOver) run();
  };

  async atOnce<Result>(act: () => Result): Promise<Result> {
    return this.isOver ? never() : act();
  }

  /** For storage and the like: the test decides when it is done, and whether it fails. */
  wait<Result>(name: string, act: () => Result): Promise<Result> {
    if (this.isOver) return never();
    return new Promise((resolve, reject) => {
      this.around.begin(this.device, name, (how) => {
        if (this.isOver) {
          if (this.around.random() < 0.5) act();
        } else if (how === 'well') {
          resolve(act());
        } else {
          reject(new Error(`The device fails: ${name}`));
        }
      });
    });
  }

  /**
   * For the server and the printer: both the question and the reply may get lost, and then `reply` is rejected with what
   * happened. `act` resolves with null when nobody can be reached.
   */
  ask<Reply>(name: string, act: () => Promise<Reply | null>): { reply: Promise<Reply>; giveUp: () => void } {
    if (this.isOver) return { reply: never(), giveUp: () => undefined };
    let question: Step | undefined;
    let answer: Step | undefined;
    const reply = new Promise<Reply>((resolve, reject: (fate: Fate) => void) => {
      question = this.around.begin(this.device, name, async (how) => {
        if (this.isOver) return this.around.abandon(act);
        if (how !== 'well') return reject(how);
        const received = await act();
        if (received === null) return reject('lost');
        if (this.isOver) return;
        answer = this.around.begin(this.device, `reply to ${name}`, (back) => {
          if (this.isOver) return;
          if (back === 'well') resolve(received);
          else reject(back);
        });
      });
    });
    const giveUp = () => {
      if (question && this.around.drop(question)) this.around.abandon(act);
      if (answer) this.around.drop(answer);
    };
    return { reply, giveUp };
  }
}
