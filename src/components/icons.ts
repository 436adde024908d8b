import { addIcons } from 'ionicons';
import * as icons from './icon-set';

addIcons(icons);
