import type { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { CONFIG, isSwitchedOn } from '../../../providers/records/site-config';
import type { FailureLevel } from '../failure/failure-levels';

/** A setting for each level of the failure analysis. */
type ByLevel<T> = Record<FailureLevel['level'], T>;

/** What the site has configured for the execution of work orders, by configuration number. */
export interface ExecutionConfig {
  /** 89, 1: whether corrective and other work orders need an acceptance signature. */
  cm_to_be_accepted: boolean;
  config_01: string;
  /** 6: corrective work orders need feedback before they are accepted. */
  should_feedback_cm: boolean;
  /** 7: how downtime and losses are entered, and whether they are required. */
  config_07: string;
  config_07_r: number;
  /** 11, 27: the levels of the failure analysis that show, and whether they have a comment: 1 may, 2 must be filled. */
  display: ByLevel<boolean>;
  comment: ByLevel<number>;
  /** 12 */
  currency: string;
  /** 21: 1 asks for the codes that show, 2 for a code or a comment at each level. */
  fa_to_be_filled: number;
  /** 22: preventive work orders finish only with all tasks done. */
  tasks_to_be_filled: boolean;
  /** 28: by type family, the status from which a work order can be archived. */
  config_28: string;
  /** 31: 1 takes the photo library away. */
  config_31: string;
  /** 35: somebody's worked time is needed to finish. */
  config_35: boolean;
  /** 45: which work orders start with a scan of the asset. */
  config_45: string;
  config_47: string;
  config_48: string;
  /** 50: whether the user's role sees prices. */
  display_sp_price: boolean;
  /** 53: shows the creator. */
  config_53: boolean;
  /** 62: the hold button offers three ways to wait. */
  config_62: boolean;
  /** 79: how many validations follow the finish. */
  config_79: number;
  /** 80 */
  config_80: string[];
  /** 82: the quality of photos, in percent. */
  config_82: number;
  /** 86: offers printing. */
  config_86: boolean;
  config_88: number;
  config_96: number;
  /** 97: the types of work orders that need a photo to finish. */
  config_97: string[];
}

export function readExecutionConfig(basicCtrl: BasicDataProvider, role: number | null): ExecutionConfig {
  const config = (number: number) => basicCtrl.config(number);
  const number = (id: number) => Number(config(id) || 0) || 0;
  const list = (id: number) => config(id).split(',');
  const [config_07 = '', config_07_r = ''] = config(7).split(',');
  return {
    cm_to_be_accepted: config(89) !== '0',
    config_01: config(1),
    should_feedback_cm: number(6) !== 0,
    config_07,
    config_07_r: Number(config_07_r) || 0,
    display: levels(config(CONFIG.failure_levels) || '1,1,1,1', (flag) => flag === 1),
    comment: levels(config(CONFIG.failure_remarks) || '0,0,0,0', (flag) => flag),
    currency: config(CONFIG.currency),
    fa_to_be_filled: number(21),
    tasks_to_be_filled: config(CONFIG.tasks_required) === '1',
    config_28: config(28),
    config_31: config(CONFIG.no_photo_library),
    config_35: number(35) !== 0,
    config_45: config(45) || '0',
    config_47: config(47) || '0',
    config_48: config(CONFIG.failure_details) || '0',
    display_sp_price: isSwitchedOn(config(50), role, false),
    config_53: !['', '0'].includes(config(53)),
    config_62: config(62) === '1',
    config_79: number(79),
    config_80: list(CONFIG.requisitions_of_work_orders),
    config_82: number(CONFIG.photo_quality) || 70,
    config_86: !['', '0'].includes(config(CONFIG.print_work_orders)),
    config_88: number(88),
    config_96: number(96),
    config_97: list(97),
  };
}

function levels<T>(flags: string, read: (flag: number) => T): ByLevel<T> {
  const [fm, fmec, fc, ma] = [0, 1, 2, 3].map((level) => read(Number(flags.split(',')[level]) || 0));
  return { fm, fmec, fc, ma };
}
