import type { CodeName } from '../records/code-name';

/** A user right: its number and its level. 0 hides a function, 1 shows it, from 2 on records may be changed. */
export interface UserRight {
  p: number | string;
  u: number;
}

/** A workflow in which the user takes part when its value is above 0. */
export interface UserWorkflow {
  i: number | string;
  v: number;
}

export interface LoginRequest {
  user_email: string;
  user_password: string;
  push_id?: string;
  platform?: string;
  version?: string;
  manufacturer?: string;
  model?: string;
  version_id?: string;
  remember_me?: boolean;
  ssid?: string;
}

/** The user as the login reply describes them. */
export interface LoginUser extends CodeName {
  site_id: string | null;
  user_id: number;
  push_id: string | null;
  role: number | null;
  is_admin?: number;
  chat_account: string;
  im_key: string;
  role_can_be_wo_resp?: number;
  /** 1: an administrator has reset the password, 2: it has expired. */
  need_pwd?: number;
  user_email: string | null;
  user_phone: string | null;
}

export interface LoginPreferences {
  stock: CodeName;
  location: CodeName;
  speciality_id: number;
  user: LoginUser;
}

/** Where a node server beside a customer's own server listens. */
export interface NodeSocket {
  port: string | number;
  protocol: string;
}

export interface LoginReply {
  jwt: string;
  user_rights: UserRight[];
  workflows: UserWorkflow[];
  pref: LoginPreferences;
  message_board_content?: string;
  message_board_style?: string;
  /** When the server's reference data last changed. */
  last_update: string;
  /** JSON text: the server's own texts by language and key. */
  translations?: string;
  socket?: NodeSocket;
  /** The name of the customer's cover picture; empty for none. */
  cover?: string;
}

/** The login that the device remembers. The password lies in the credential store; only old records hold it. */
export interface StoredLogin {
  username: string;
  password: string;
  remember_me: boolean;
}

/** An account that has signed in on this device. */
export interface StoredAccount extends CodeName {
  mail: string | null;
  phone: string | null;
}
