/*
 * Shows the exam in a dialog: the current question with its options, the feedback to an answer,
 * and the result at the end. The panel holds no state of its own. It selects from the `visit`
 * store, and sends answers and closing through `tap` as functions of the state, so the rules in
 * exam.ts decide what an answer is worth.
 */
import { Award, CircleCheck, CircleX } from 'lucide-react';
import { Button, cx, Dialog } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import type { Academy } from '../academy.ts';
import { EXAM_QUESTIONS, type Exam } from '../rules/exam.ts';
import { INSTRUCTOR } from '../rules/places.ts';
import { answerExam, closePanel } from '../rules/visit.ts';
import { ChoiceButton } from './ChoiceButton.tsx';

type ShownExam = Pick<Exam, 'question' | 'score' | 'feedback'>;

/**
 * `role="status"` has screen readers announce the verdict, which is on screen only briefly.
 */
function Feedback({ text, isCorrect }: NonNullable<Exam['feedback']>) {
  const Mark = isCorrect ? CircleCheck : CircleX;
  return (
    <div role="status" className="grid place-items-center content-center gap-3 rounded-card bg-raised p-6 text-center">
      <Mark aria-hidden size={36} className={isCorrect ? 'text-green' : 'text-red-soft'} />
      <p className="text-lg font-bold text-white">{text}</p>
    </div>
  );
}

/**
 * The score already counts the answer while its feedback shows, but the question number moves on
 * only when `endFeedback` runs. Hidden options cannot be clicked, and `answerQuestion` ignores a
 * second answer during feedback anyway.
 */
function Question({ exam, onAnswer }: { exam: ShownExam; onAnswer(option: number): void }) {
  // An index outside the list gives an empty heading and no buttons instead of an error.
  const { question, options = [] } = EXAM_QUESTIONS[exam.question] ?? {};
  return (
    <>
      <div className="flex justify-between text-sm font-bold text-muted tabular-nums">
        <span>
          Question {exam.question + 1} of {EXAM_QUESTIONS.length}
        </span>
        <span>Score: {exam.score}</span>
      </div>
      <h3 className="mt-3 mb-4 text-lg font-bold text-white">{question}</h3>
      {/* The options keep their room below the feedback, so that the panel does not jump. */}
      <div className="grid *:col-start-1 *:row-start-1">
        <div className={cx('grid gap-2', exam.feedback && 'invisible')}>
          {options.map((option, index) => (
            <ChoiceButton key={option} number={index + 1} onClick={() => onAnswer(index)}>
              {option}
            </ChoiceButton>
          ))}
        </div>
        {exam.feedback && <Feedback {...exam.feedback} />}
      </div>
    </>
  );
}

export function ExamPanel({ visit, tap }: Academy) {
  const isOpen = useStore(visit, ({ exam }) => exam.isOpen);
  // `secondsLeft` is not selected, because nothing here displays it.
  const exam = useStore(visit, ({ exam: { question, score, isFinished, feedback } }) => ({ question, score, isFinished, feedback }));
  // The rank comes from the saved progress, not from the exam. In `gradeExam`, a Recruit with 3
  // right answers becomes Cadet Corporal, and one with all 4 passes through both steps to Officer
  // Cadet.
  const rank = useStore(visit, ({ progress }) => progress.rank);
  const close = () => tap(closePanel);
  return (
    <Dialog
      open={isOpen}
      onClose={close}
      size="wide"
      title="Official Academy Examination"
      closeLabel="Close"
      actions={
        exam.isFinished && (
          <Button variant="accent" onClick={close}>
            Return to Base
          </Button>
        )
      }
    >
      <p className="-mt-2 mb-5 text-sm font-bold text-amber">{INSTRUCTOR.name}</p>
      {exam.isFinished ? (
        <div className="grid justify-items-center gap-1 py-4 text-center">
          <Award aria-hidden size={44} className="mb-2 text-amber" />
          <h3 className="text-2xl font-extrabold text-white">Examination Complete</h3>
          <p>
            Cadet Score: {exam.score} / {EXAM_QUESTIONS.length} Correct.
          </p>
          <p>Current Rank: {rank}</p>
        </div>
      ) : (
        <Question exam={exam} onAnswer={(option) => tap((state) => answerExam(state, option))} />
      )}
    </Dialog>
  );
}
