import { inject } from '@angular/core';
import { DialogProvider } from '../../../providers/dialog-provider';
import { EamServer, Items } from '../../../providers/eam-server';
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
  private readonly dialogCtrl = inject(DialogProvider);

  readonly levels: Level[] = [
    { title: 'FAILURE_MODE', key: 'f_mode', nodes: [], open: '' },
    { title: 'FAILURE_MECHANISM', key: 'f_mec', nodes: [], open: '' },
    { title: 'FAILURE_CAUSE', key: 'f_cause', nodes: [], open: '' },
    { title: 'SOLUTION_MA', key: 'sol', nodes: [], open: '' },
  ];
  work_orders: FaultTreeWorkOrder[] = [];
  /** Whose history is combined with that of the asset. */
  readonly include = { model: false, class: false, type: false };
  busy = false;
  /** The first level didn't come: nothing is there to tap. */
  failed = false;

  /** An answer counts only while nothing else has been asked for. */
  private current = 0;

  constructor(private readonly asset: Partial<FaultTreeAsset>) {}

  /** Loads the failure modes; everything below closes. */
  initializeTree(): Promise<boolean> {
    return this.load(0);
  }

  /** Opens a node, in place of the one that was open on its level, and loads what lies below. */
  open(level: Level, { code }: FaultTreeNode): Promise<boolean> {
    level.open = code;
    return this.load(this.levels.indexOf(level) + 1);
  }

  /** Tells whether something new is there to see. */
  private async load(depth: number): Promise<boolean> {
    const current = ++this.current;
    for (const level of this.levels.slice(depth)) Object.assign(level, { nodes: [], open: '' });
    this.work_orders = [];
    this.busy = true;
    this.failed = false;
    try {
      const path = `${assetPath(this.asset.asset_code ?? '')}/fault_tree`;
      const reply = await this.server.get<Items<never>>(path, { query: this.query(depth) });
      if (current !== this.current) return false;
      const { items } = reply.data;
      if (depth < this.levels.length) this.levels[depth].nodes = items;
      else this.work_orders = items;
      return items.length > 0;
    } catch (failure) {
      if (current !== this.current) return false;
      this.failed = depth === 0;
      this.dialogCtrl.handle_error(failure);
      return false;
    } finally {
      if (current === this.current) this.busy = false;
    }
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
