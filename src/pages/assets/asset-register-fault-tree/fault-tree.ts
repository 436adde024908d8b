import { inject } from '@angular/core';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { EamServer, Items } from '../../../providers/server/eam-server';
import { assetPath } from '../asset';

/** What the asset page says of the asset whose failures are shown. */
export interface FaultTreeAsset {
  asset_code: string;
  asset_name: string;
  asset_model: string;
  asset_class: string;
  asset_type: string;
}

interface FaultTreeNode {
  code: string;
  name: string;
  /** How many work orders lie behind it. */
  nb: number;
}

export interface FaultTreeWorkOrder {
  id: number;
  name: string;
  /** With the history of other assets combined, it may be one of those. */
  asset_code: string;
  asset_name: string;
  time: string;
}

interface Level {
  title: string;
  /** Names the open node in a request. */
  key: string;
  nodes: FaultTreeNode[];
  open: string;
}

/** From the failure mode through mechanism and cause to the solution, and on to the work orders behind it. */
export class FaultTree {
  private readonly server = inject(EamServer);

  readonly levels: Level[] = [
    { title: 'FAILURE_MODE', key: 'f_mode', nodes: [], open: '' },
    { title: 'FAILURE_MECHANISM', key: 'f_mec', nodes: [], open: '' },
    { title: 'FAILURE_CAUSE', key: 'f_cause', nodes: [], open: '' },
    { title: 'SOLUTION_MA', key: 'sol', nodes: [], open: '' },
  ];
  work_orders: FaultTreeWorkOrder[] = [];
  /** Whose history is combined with that of the asset. */
  readonly include = { model: false, class: false, type: false };

  /** The last answer: what lies below the open nodes. */
  private readonly answer = new LoadedRecord(() => this.ask());
  /** How many levels are open. */
  private depth = 0;

  constructor(private readonly asset: Partial<FaultTreeAsset>) {}

  get busy(): boolean {
    return this.answer.busy;
  }

  get failure(): string {
    return this.answer.failure;
  }

  /** Nothing lies below the open nodes. */
  get endsHere(): boolean {
    return this.answer.value?.length === 0;
  }

  /** Opens a node, in place of the one that was open on its level, and loads what lies below. */
  async open(level: Level, { code }: FaultTreeNode): Promise<void> {
    level.open = code;
    await this.load(this.levels.indexOf(level) + 1);
  }

  /** Loads the level of that depth, the failure modes at first; everything below closes. */
  async load(depth = this.depth): Promise<void> {
    this.depth = depth;
    for (const level of this.levels.slice(depth)) Object.assign(level, { nodes: [], open: '' });
    this.work_orders = [];
    this.answer.value = undefined;
    await this.answer.load();
    // Another tap may have asked for something else since: the answer is always the latest one's.
    const { value: items = [] } = this.answer;
    if (this.depth < this.levels.length) this.levels[this.depth].nodes = items;
    else this.work_orders = items;
  }

  private async ask(): Promise<never[]> {
    const path = `${assetPath(this.asset.asset_code ?? '')}/fault_tree`;
    return (await this.server.get<Items<never>>(path, { query: this.query(this.depth) })).data.items;
  }

  private query(depth: number): Record<string, string> {
    const { include, asset } = this;
    return {
      ...Object.fromEntries(this.levels.slice(0, depth).map(({ key, open }) => [key, open])),
      model: include.model ? (asset.asset_model ?? '') : '',
      class: include.class ? codeOf(asset.asset_class) : '',
      type: include.type ? codeOf(asset.asset_type) : '',
    };
  }
}

/** Of a text that begins with its record's code. */
function codeOf(text: string | null | undefined): string {
  return (text ?? '').split(' ')[0];
}
