import type { MilitaryState } from '../state.ts';

interface ExamQuestion {
  question: string;
  options: readonly [string, string, string, string];
  /** Index of the right option. */
  correctIdx: number;
  /** Follows "Correct: " or "Incorrect. Correct answer: ". Short, because it is visible for less than two seconds. */
  explanation: string;
}

export const EXAM_QUESTIONS: readonly ExamQuestion[] = [
  {
    question: 'What was ECOMOG, the West African force of the 1990s, sent to do?',
    options: [
      'Collect customs duty at the ports',
      'Protect civilian safe havens and enforce ceasefires',
      'Move the borders of its neighbours',
      'Build a railway along the coast',
    ],
    correctIdx: 1,
    explanation: 'It protected civilian safe havens and enforced ceasefires.',
  },
  {
    question: 'Why do we keep every transmission on a tactical radio short?',
    options: [
      'Officers are charged by the minute',
      'To avoid detection and keep the net open for others',
      'Long words damage the antenna',
      'So that nobody has time to disagree',
    ],
    correctIdx: 1,
    explanation: 'Short messages are harder to detect, and keep the net open.',
  },
  {
    question: 'You command a humanitarian convoy. The lead vehicle halts without warning. What does the column do?',
    options: [
      'Close up, bumper to bumper',
      'Overtake and race for the next town',
      'Keep its spacing and observe outward, all round',
      'Send everybody forward to have a look',
    ],
    correctIdx: 2,
    explanation: 'Keep your spacing, and watch outward on every side.',
  },
  {
    question: 'Which continental organisation ran the joint peacekeeping mission in Darfur with the United Nations?',
    options: [
      'The African Union',
      'The Association of Southeast Asian Nations',
      'The International Olympic Committee',
      'The Organization of American States',
    ],
    correctIdx: 0,
    explanation: 'The African Union, side by side with the United Nations.',
  },
];

/** How long the feedback stays before the next question. */
const FEEDBACK_SECONDS = 1.8;
const POINTS_PER_ANSWER = 50;

/** One attempt. Its record is replaced by the next attempt, so a pending step can never reach another one. */
export interface Exam {
  /** The step after an answer also follows while the panel is closed. */
  isOpen: boolean;
  question: number;
  score: number;
  isFinished: boolean;
  feedback: { text: string; isCorrect: boolean } | null;
  /** Until the step that follows the feedback. */
  secondsLeft: number;
}

export const NEW_EXAM: Exam = { isOpen: false, question: 0, score: 0, isFinished: false, feedback: null, secondsLeft: 0 };

export function answerQuestion(exam: Exam, option: number): Exam {
  const question = EXAM_QUESTIONS[exam.question];
  if (!question || exam.feedback || exam.isFinished) return exam;
  const { correctIdx, explanation } = question;
  const isCorrect = option === correctIdx;
  const text = (isCorrect ? 'Correct: ' : 'Incorrect. Correct answer: ') + explanation;
  return { ...exam, score: exam.score + Number(isCorrect), feedback: { text, isCorrect }, secondsLeft: FEEDBACK_SECONDS };
}

/** Goes on to the next question, or finishes the exam after the last one. */
export function endFeedback(exam: Exam): Exam {
  const isFinished = exam.question === EXAM_QUESTIONS.length - 1;
  return { ...exam, feedback: null, isFinished, question: isFinished ? exam.question : exam.question + 1 };
}

export function gradeExam(state: MilitaryState, score: number): MilitaryState {
  let { rank } = state;
  if (score >= 3 && rank === 'Recruit') rank = 'Cadet Corporal';
  if (score === EXAM_QUESTIONS.length && rank === 'Cadet Corporal') rank = 'Officer Cadet';
  return { ...state, rank, trainingScore: state.trainingScore + POINTS_PER_ANSWER * score };
}
