import type { Chart } from '../../../components/chart/chart';
import type { Data, EamServer, RequestOptions, Written } from '../../../providers/server/eam-server';
import { LOOKUP, SentOnce } from '../../../providers/server/sent-once';
import { formatTime, serverTime } from '../../../providers/server/server-time';
import { MeasuredParameter, PARAMETER, readingChart, ReadingSeries } from '../parameter';

type Value = string | number;

interface Reading {
  time: string;
  value: Value | null;
}

/** Who stands at the machine wants to know soon whether the number is saved. */
const OPTIONS = { timeout: 10_000 };

/** A visit to a measuring point. It leaves one reading at most: whatever is saved after the first corrects it. */
export class ReadingVisit {
  /** The reading of this visit. */
  private id?: number;
  /** The reading has arrived without an answer: nobody knows its id, so it can't be corrected. */
  isFixed = false;
  private readonly creation = new SentOnce<Value, Reading>(
    'time',
    () => this.readings(),
    (added, value) => added.find((reading) => Number(reading.value) === Number(value)),
  );
  /** Made anew with each change of the readings. */
  chart: Chart;

  private constructor(
    private readonly server: EamServer,
    private readonly valueName: string,
    public parameter: MeasuredParameter,
  ) {
    this.chart = readingChart(parameter, valueName);
  }

  static async begin(server: EamServer, code: string, valueName: string): Promise<ReadingVisit> {
    return new ReadingVisit(server, valueName, await load(server, code));
  }

  /** Gives the key of what to tell the user. */
  async save(value: Value): Promise<string> {
    const path = `${pathOf(this.parameter.item.parameter_code)}/readings/`;
    if (this.id !== undefined) {
      const body = { parameter_reading_id: this.id, parameter_reading_value: value };
      const { values, time } = this.parameter.readings;
      const { data } = await this.server.put<Data<Written>>(path, body, OPTIONS);
      this.show({ values: [...values.slice(0, -1), value], time: [...time.slice(0, -1), clock(data)] });
      return 'SUCCESSFULLY_UPDATED';
    }
    const found = await this.creation.send(value, async () => {
      const { data } = await this.server.post<Data<Written>>(path, { parameter_reading_value: value }, OPTIONS);
      const { values, time } = this.parameter.readings;
      this.id = data.id;
      this.show({ values: [...values, value], time: [...time, clock(data)] });
    });
    this.isFixed = found !== undefined;
    return 'SUCCESSFULLY_SAVED';
  }

  private async readings(): Promise<Reading[]> {
    const { readings } = await load(this.server, this.parameter.item.parameter_code, LOOKUP);
    this.show(readings);
    return readings.time.map((time, at) => ({ time, value: readings.values[at] }));
  }

  private show(readings: ReadingSeries): void {
    this.parameter = { ...this.parameter, readings };
    this.chart = readingChart(this.parameter, this.valueName);
  }
}

function pathOf(code: string): string {
  return `${PARAMETER}/${encodeURIComponent(code)}`;
}

async function load(server: EamServer, code: string, options?: RequestOptions): Promise<MeasuredParameter> {
  return (await server.get<Data<MeasuredParameter>>(pathOf(code), options)).data;
}

function clock({ updated }: Written): string {
  return formatTime(updated, 'YYYY-MM-DD HH:mm:ss') || serverTime();
}
