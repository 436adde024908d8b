import { Component } from '@angular/core';
import type { Opening } from '../../../providers/navigation/pages';
import type { LastMovement } from '../tool';
import { MOVEMENT_PARTS, ToolMovementForm, ToolToMove } from '../tool-movement';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    StockToolsIssuePage: Opening<ToolToMove, LastMovement>;
  }
}

@Component({
  selector: 'page-stock-tools-issue',
  imports: [MOVEMENT_PARTS],
  templateUrl: '../tool-movement.html',
})
export class StockToolsIssuePage extends ToolMovementForm {
  readonly nature = 0;
}
