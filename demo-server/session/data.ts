import { sample } from '../plant/world';

export const messageBoard = {
  message_board_content: 'Line B stands still on Saturday from 06:00 to 14:00 for the yearly crane inspection.',
  message_board_style: 'info',
};

/** Time of the last change to the basic data. */
export const lastUpdate = sample((world) => world.time());

/** Codes of the people who have an account on the community site. */
export const communityMembers = sample(() => new Set<string>());
