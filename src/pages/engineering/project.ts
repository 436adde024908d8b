import { API, MOBILE } from '../../providers/server/eam-server';
import type { HandBack } from '../../providers/navigation/open-page';

/** The one root reads projects and moves them on, the other takes their forms. */
export const PROJECTS = `${MOBILE}/engineering/projects`;
export const PROJECT_FORMS = `${API}/engineering/projects`;

export const [SUBMITTED, ON_GOING, CLOSED] = [1, 5, 6];

/** An engineering project. Site-defined fields stand beside the named ones; what else the server sends goes back. */
export interface Project {
  /** null for a new one. */
  project_id: number | null;
  project_code: string;
  project_name: string;
  project_location_id: number | null;
  project_manager_id: number | null;
  /** Code and name in one. */
  project_manager: string;
  project_budget: string;
  project_start_date: string;
  project_planned_end_date: string;
  project_adjusted_end_date: string;
  project_status: number | string;
  project_validator: string;
  project_validation_time: string;
  project_closure_date: string;
  /** HTML. */
  project_description: string;
  project_last_update_time: string;
  project_feedback: string;
  project_updater: string;
  /** Code and name in one. */
  location: string;
}

/** What the list learns from the screens above it; by `id` the project's code. */
export interface ProjectHandBack extends HandBack {
  kind: 'project';
  name?: string;
  status?: number | string;
}
