interface Node {
  tag: number;
  view: string;
  props: Record<string, unknown>;
  /** React wants this back with each event of the view. */
  handle: unknown;
  children: Node[];
}

type Listener = (handle: unknown, event: string, payload: object) => void;

const WINDOW = { x: 0, y: 0, width: 360, height: 800 };

type Place = (...numbers: number[]) => void;

const { x, y, width, height } = WINDOW;
const measures = {
  measure: (_: Node, done: Place) => done(x, y, width, height, x, y),
  measureInWindow: (_: Node, done: Place) => done(x, y, width, height),
  measureLayout: (_: Node, _in: Node, _fail: () => void, done: Place) => done(x, y, width, height),
  getBoundingClientRect: () => [x, y, width, height],
};

/** What React draws, without pixels: every view is as large as the screen. */
export class Screen {
  private roots: Node[] = [];
  private tell: Listener = () => {};
  private readonly known = new Set<number>();

  constructor(
    /** Tells the app of an event once it has finished its present work. */
    private readonly later: (work: () => void) => void,
    private readonly now: () => number,
  ) {}

  /** `nativeFabricUIManager`, by which React draws. */
  readonly renderer = {
    createNode: (tag: number, view: string, _root: number, props: object, handle: unknown): Node => ({
      tag,
      view,
      props: { ...props },
      handle,
      children: [],
    }),
    cloneNode: (node: Node): Node => ({ ...node, children: [...node.children] }),
    cloneNodeWithNewChildren: (node: Node, children: Node[] = []): Node => ({
      ...node,
      children: [...children],
    }),
    cloneNodeWithNewProps: (node: Node, props: object): Node => ({
      ...node,
      props: { ...node.props, ...props },
      children: [...node.children],
    }),
    cloneNodeWithNewChildrenAndProps: (node: Node, props: object, children: Node[] = []): Node => ({
      ...node,
      props: { ...node.props, ...props },
      children: [...children],
    }),
    appendChild: (parent: Node, child: Node) => {
      parent.children.push(child);
      return parent;
    },
    createChildSet: (): Node[] => [],
    appendChildToSet: (set: Node[], child: Node) => void set.push(child),
    completeRoot: (_root: number, set: Node[]) => {
      this.roots = set;
      for (const node of this.all()) if (!this.known.has(node.tag)) this.welcome(node);
    },
    registerEventHandler: (listener: Listener) => {
      this.tell = listener;
    },
    ...measures,
    setNativeProps: () => {},
    dispatchCommand: () => {},
    setIsJSResponder: () => {},
    sendAccessibilityEvent: () => {},
    configureNextLayoutAnimation: () => {},
    findShadowNodeByTag_DEPRECATED: () => null,
    unstable_DefaultEventPriority: 32,
    unstable_DiscreteEventPriority: 2,
    unstable_ContinuousEventPriority: 8,
    unstable_IdleEventPriority: 268435456,
    unstable_getCurrentEventPriority: () => 32,
  };

  /** `NativeDOMCxx`, by which it looks at what is drawn. */
  readonly dom = { ...measures, linkRootNode: () => ({}), setNativeProps: () => {}, isConnected: () => true };

  /** Every text and label that is to be seen, from top to bottom. */
  texts(): string[] {
    return this.all().flatMap((node) => {
      const { text, accessibilityLabel } = node.props;
      return [text, accessibilityLabel].filter((one): one is string => typeof one === 'string');
    });
  }

  tap(name: string, [pageX, pageY]: readonly [number, number] = [5, 5]): void {
    const target = this.find(name);
    const touch = { identifier: 0, target: target.tag, pageX, pageY, locationX: 5, locationY: 5 };
    for (const [event, touches] of [
      ['topTouchStart', [touch]],
      ['topTouchEnd', []],
    ] as const) {
      const payload = { ...touch, timestamp: this.now(), touches, changedTouches: [touch] };
      this.tell(target.handle, event, payload);
    }
  }

  type(field: string, text: string): void {
    const target = this.all().find(
      ({ view, props }) =>
        view === 'AndroidTextInput' && [props.placeholder, props.accessibilityLabel].includes(field),
    );
    if (!target) throw new Error(`No field "${field}" among: ${this.texts().join(' | ')}`);
    this.tell(target.handle, 'topChange', { target: target.tag, text, eventCount: 1 });
  }

  /** The last view that carries this text or label: what was drawn last lies on top. */
  find(name: string): Node {
    const found = this.all().findLast(({ props, children }) =>
      [props.accessibilityLabel, ...children.map((child) => child.props.text)].includes(name),
    );
    if (!found) throw new Error(`No "${name}" among: ${this.texts().join(' | ')}`);
    return found;
  }

  private all(): Node[] {
    const below = (node: Node): Node[] =>
      node.props.display === 'none' ? [] : [node, ...node.children.flatMap(below)];
    return this.roots.flatMap(below);
  }

  /** Tells a new view how large it is. */
  private welcome({ tag, view, props, handle }: Node): void {
    this.known.add(tag);
    const insets = { top: 0, right: 0, bottom: 0, left: 0 };
    if (view === 'RNCSafeAreaProvider')
      this.later(() => this.tell(handle, 'topInsetsChange', { target: tag, frame: WINDOW, insets }));
    if (props.onLayout) this.later(() => this.tell(handle, 'topLayout', { target: tag, layout: WINDOW }));
  }
}
