import { basicData } from './basic-data/routes';
import type { Api } from './core/api';
import type { Sessions } from './core/sessions';
import { engineering } from './engineering/routes';
import { files } from './files/routes';
import { map } from './map/routes';
import { session } from './session/routes';

export type Area = (api: Api, server: { sessions: Sessions }) => void;

export const areas: Area[] = [
  // One line each.
  session,
  basicData,
  files,
  engineering,
  map,
];
