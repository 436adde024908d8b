/**
 * The question bank: kind, question, then the answers. Where there is a choice the right ones bear a "*"; else the
 * only one is what the plant expects.
 */
const BANK = `
select|Who takes the lock off a machine that you have locked?|*Only I myself|My shift leader|Whoever needs the machine
checkbox|What has to be at zero before you open a hydraulic line?|*Pump|*Accumulator|*Cylinder under load|Room lighting
number|At how many bar does the accumulator of the trimming press work?|160
text|Which valve shuts off the gas for burner 1?|G1
select|The light curtain stops the press without a reason. What do you do?|Bridge it until the end of the shift|*Stop the press and report it|Clean it while the press runs
checkbox|Who may enter the die casting cell while the robot is in automatic mode?|Setters|Electricians|*Nobody
number|How many metres away from a suspended load do you stay?|3
select|What does the yellow label on a cabinet mean?|Out of order|*Voltage remains after switching off|Inspected this year
text|What is the internal emergency number?|112
checkbox|Which of these belong to your equipment at the furnace?|*Face shield|*Aluminised coat|Nylon jacket|*Leather gaiters
select|Molten aluminium meets water. What happens?|It sets at once|*A steam explosion|Nothing below 700 °C
number|At most how many kilograms does the crane CR-101 lift?|10000
select|Where do you put a wet ingot?|Into the furnace, slowly|*On the preheating rack|Into the scrap crane
checkbox|What do you check on a sling before you use it?|*Label readable|*No cuts or broken wires|*Hooks with latch|Colour
number|For how many minutes do you rinse an eye after contact with pre-treatment bath?|15
text|Which form do you need before you weld outside the workshop?|Hot work permit
select|Who watches for fire after hot work?|The fire brigade|*The named fire watch|The welder, during his break
number|For how many hours does the fire watch stay after hot work?|2
checkbox|What makes a ladder unfit for use?|*Bent rail|*Missing foot|Dust|*Loose rung
select|The gas detector shows 15 % LEL. What do you do?|Open a window and go on|*Leave and close the main valve|Wait for 20 %
number|At what LEL value in percent does work on gas pipes stop?|10
select|What comes first when somebody touches a live part?|Pull the person away by hand|*Switch off the power|Call the supervisor
checkbox|Which are steps of switching off safely?|*Disconnect|*Secure against switching on|*Verify absence of voltage|Write the report
text|Which colour has the protective earth conductor?|Green-yellow
select|A hose leaks a fine jet of oil. How do you find the spot?|With the palm of the hand|*With a piece of cardboard|By smell
number|How many people at least are needed for work in a confined space?|2
checkbox|What do you take to the meeting point in an alarm?|*Visitors in my area|Tools|My private things
select|Where is the meeting point of the casting hall?|Canteen|Loading dock 1|*Car park north
select|Which extinguisher do you use on burning magnesium chips?|Water|Carbon dioxide|*Class D powder
number|How many metres wide is the escape route at least?|1
checkbox|When do you wear hearing protection?|*In the compressor room|*At the shot blasting machine|In the office
text|Which key opens the maintenance mode of the robots?|T1
select|What is the top speed of a robot in setting mode?|*250 mm/s|500 mm/s|As in automatic mode
number|At what temperature in °C does the curing oven switch off by itself?|230
checkbox|What belongs into the hazardous waste container?|*Oily rags|*Used hydraulic filters|Cardboard|Aluminium chips
select|Who may drive the forklift?|Everybody with a car licence|*Those with a written order|Everybody on Saturdays
select|A near miss: nobody was hurt. Do you report it?|*Yes, every time|Only if something broke|No
number|After how many months is the forklift inspected again?|12
checkbox|Which signs of a worn hydraulic hose do you know?|*Cracks in the cover|*Sweating at the fitting|*Blisters|Cold surface
text|Whom do you call when you find a damaged guard?|The shift leader
`;

type QuestionKind = 'text' | 'number' | 'select' | 'checkbox';

export interface BankQuestion {
  id: number;
  kind: QuestionKind;
  name: string;
  options: { question_option_id: number; question_option_name: string }[];
  /** In the form in which the app sends an answer. */
  expected: string;
}

export const bank: BankQuestion[] = BANK.trim()
  .split('\n')
  .map((line, at) => {
    const [kind, name, ...answers] = line.split('|') as [QuestionKind, string, ...string[]];
    const id = at + 1;
    const isChoice = kind === 'select' || kind === 'checkbox';
    const options = isChoice
      ? answers.map((answer, place) => ({
          question_option_id: id * 10 + place,
          question_option_name: answer.replace('*', ''),
        }))
      : [];
    const right = options.filter((_, place) => answers[place]!.startsWith('*'));
    return {
      id,
      kind,
      name,
      options,
      expected: isChoice ? right.map(({ question_option_id }) => question_option_id).join(',') : answers[0]!,
    };
  });
