import { inject } from '@angular/core';
import { PagedList } from '../../../components/paged-list/paged-list';
import type {
  BasicCodeEntry,
  FailureCauseGroup,
  FailureMechanismGroup,
  FailureModeGroup,
} from '../../../providers/records/basic-data';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { EamServer, Items, MOBILE } from '../../../providers/server/eam-server';
import type { FailureParams } from './failure-levels';
import { pageParams } from '../../../providers/navigation/open-page';
import { CONFIG } from '../../../providers/records/site-config';

/** A longer catalogue of mechanisms is searched on the server. */
const MOST_STORED_GROUPS = 100;

/** By what the server may group the failure modes of an asset: the values of `CONFIG.failure_modes_by`. */
const GROUPED_BY = ['', 'class', 'category', 'failure_mode_category'];

interface Group {
  /** "" for entries that have no groups. */
  heading: string;
  entries: BasicCodeEntry[];
}

interface Source {
  title: string;
  /** The configuration that says whether the server gives the list, for the code chosen one step before. */
  config: number;
  asksServer: (value: number) => boolean;
  parent: keyof FailureParams;
}

const SOURCES = {
  failure_modes: {
    title: 'FAILURE_MODE',
    config: CONFIG.failure_modes_by,
    asksServer: (value) => Boolean(GROUPED_BY[value]),
    parent: 'asset_code',
  },
  failure_mechanisms: {
    title: 'FAILURE_MECHANISM',
    config: CONFIG.mechanisms_by_mode,
    asksServer: (value) => value >= 1,
    parent: 'fm_code',
  },
  failure_causes: {
    title: 'FAILURE_CAUSE',
    config: CONFIG.causes_by_mechanism,
    asksServer: (value) => value === 1,
    parent: 'fmec_code',
  },
  maintenance_activities: {
    title: 'SOLUTION',
    config: CONFIG.solutions_by_cause,
    asksServer: (value) => value >= 1,
    parent: 'fc_code',
  },
} satisfies Record<string, Source>;

type Item = FailureModeGroup | FailureMechanismGroup | FailureCauseGroup | BasicCodeEntry;

/**
 * One step of the failure analysis: mode, mechanism, cause, solution. The site's configuration decides whether its
 * entries come from the server or from the device, where they are all there. Made as a screen's field.
 */
export class FailureList {
  private readonly server = inject(EamServer);
  private readonly basicCtrl = inject(BasicDataProvider);
  private readonly params = pageParams<'ModalFailureModePage'>();
  private readonly source: Source;

  /** The server gives the list. */
  lazyLoading = false;
  private by = '';
  private parentCode = '';
  private shownGroup?: Group;

  readonly categories: PagedList<Group>;

  constructor(private readonly name: keyof typeof SOURCES) {
    this.source = SOURCES[name];
    this.categories = new PagedList<Group>({
      load: (page, text) => this.load(page, text),
      // The server doesn't say which page is the last: an empty one is.
      pageSize: 1,
      onePage: name !== 'failure_mechanisms',
      offlineWhen: 'networkOnly',
    });
  }

  get title(): string {
    return this.source.title;
  }

  /** Only the mechanisms of the server are searched and come in pages. */
  get isSearched(): boolean {
    return this.lazyLoading && this.name === 'failure_mechanisms';
  }

  async open(): Promise<void> {
    const value = Number(this.basicCtrl.config(this.source.config));
    const stored = this.basicCtrl.basic_data?.[this.name] ?? [];
    const isChosen = this.source.asksServer(value);
    this.lazyLoading = isChosen || (this.name === 'failure_mechanisms' && stored.length > MOST_STORED_GROUPS);
    if (!this.lazyLoading) return this.categories.showStored(groupsOf(stored));
    if (isChosen) this.parentCode = this.params[this.source.parent] ?? '';
    this.by = GROUPED_BY[value];
    await this.categories.initializeList();
  }

  toggleGroup(group: Group): void {
    this.shownGroup = this.shownGroup === group ? undefined : group;
  }

  isGroupShown(group: Group): boolean {
    return this.isSearched || !group.heading || this.shownGroup === group;
  }

  private async load(p: number, q: string): Promise<Group[]> {
    const parent = { [this.source.parent]: this.parentCode };
    const query = this.name === 'failure_modes' ? { ...parent, by: this.by } : { p, q, ...parent };
    const path = `${MOBILE}/admin/${this.name}`;
    const { data } = await this.server.get<Items<Item>>(path, { query, timeout: 10_000 });
    const groups = groupsOf(data.items);
    if (this.name === 'failure_modes') this.shownGroup = groups[0];
    return groups;
  }
}

function groupsOf(items: Item[]): Group[] {
  const entries = items.filter((item) => 'code' in item);
  return entries.length ? [{ heading: '', entries }] : items.map(groupOf);
}

function groupOf(item: Item): Group {
  if ('category' in item) {
    const { asset_category_code, asset_category_name } = item.category;
    return { heading: `${asset_category_code} ${asset_category_name}`, entries: item.fm ?? [] };
  }
  if ('failure_mechanism' in item) {
    const { failure_mechanism_code, failure_mechanism_name } = item.failure_mechanism;
    return { heading: `${failure_mechanism_code} ${failure_mechanism_name}`, entries: item.sub ?? [] };
  }
  if ('failure_cause' in item) {
    const { failure_cause_code, failure_cause_name } = item.failure_cause;
    return { heading: `${failure_cause_code} ${failure_cause_name}`, entries: item.sub ?? [] };
  }
  return { heading: '', entries: [item] };
}
