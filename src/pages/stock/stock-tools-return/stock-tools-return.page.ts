import { Component } from '@angular/core';
import type { Opening } from '../../../providers/navigation/pages';
import type { LastMovement } from '../tool';
import { MOVEMENT_PARTS, ToolMovementForm, ToolToMove } from '../tool-movement';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    StockToolsReturnPage: Opening<ToolToMove, LastMovement>;
  }
}

@Component({
  selector: 'page-stock-tools-return',
  imports: [MOVEMENT_PARTS],
  templateUrl: '../tool-movement.html',
})
export class StockToolsReturnPage extends ToolMovementForm {
  readonly nature = 1;
}
