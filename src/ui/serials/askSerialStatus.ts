/** A serial that was not scanned may be taken or rejected by hand. */
import { messages } from '../../base/translations.ts';
import type { CoreController } from '../../core/CoreController.ts';
import type { NewMessageBoxController } from '../../core/messages/core-newmessagebox.ts';
import { question, templates } from '../../core/messages/question.ts';

/**
 * Only the serial's number is asked for, so a fuller record can be passed in too.
 */
interface Asked {
  ItemBatch: string;
}

/** Nothing when it is to stay as it is. */
export async function askSerialStatus(
  core: CoreController,
  serial: Asked,
): Promise<'Scan' | 'Reject' | undefined> {
  const LabelData: Asked = { ItemBatch: serial.ItemBatch };
  const answer = await core.showNewMessageBox({ tplMessage: 'ChangeSerialStatusMsg', LabelData });
  // Only the two decisions pass through. The key 'cancel' and an absent answer both become
  // undefined, so a caller need not tell them apart.
  return answer?.key === 'Scan' || answer?.key === 'Reject' ? answer.key : undefined;
}

// The key is the tplMessage asked for above. 'Reject' and 'Scan' recur in the check of the answer
// and in the names of the texts below, so they have to be renamed together.
templates({
  ChangeSerialStatusMsg: (box: NewMessageBoxController<Asked>) =>
    question(box, ['cancel', 'Reject', 'Scan'], [box.LabelData.ItemBatch]),
});

messages({
  ChangeSerialStatusMsg: ['Is {0} there?', 'هل الرقم {0} موجود؟', 'Le numéro {0} est-il là ?'],
  'ChangeSerialStatusMsg.Scan': ['Take', 'قبول', 'Prendre'],
  'ChangeSerialStatusMsg.Reject': ['Reject', 'رفض', 'Refuser'],
  'ChangeSerialStatusMsg.cancel': ['Leave', 'تركه', 'Laisser'],
});
