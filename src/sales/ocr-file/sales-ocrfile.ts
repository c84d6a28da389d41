/** Takes a document that a customer has sent, such as his order, and hands on what it holds. */
import { html, type TemplateResult } from 'lit';
import { base64Of } from '../../base/encodings.ts';
import { messages, texts } from '../../base/translations.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';

const names = texts({
  uploadFile: ["The customer's document", 'مستند العميل', 'Document du client'],
  choose: ['Choose a file', 'اختر ملفًا', 'Choisir un fichier'],
  kinds: ['PDF or text', 'ملف PDF أو نصي', 'PDF ou texte'],
  read: ['Read it', 'قراءة المستند', 'Lire'],
  remove: ['Remove {0}', 'إزالة {0}', 'Retirer {0}'],
});
// `#read` names these messages by key when it turns a file down.
messages({
  FileNotReadable: ['This file cannot be read', 'لا يمكن قراءة هذا الملف', 'Ce fichier est illisible'],
  'FileNotReadable.more': [
    'Save it on this device, and choose it again.',
    'احفظه على هذا الجهاز ثم اختره من جديد.',
    'Enregistrez-le sur cet appareil, puis choisissez-le de nouveau.',
  ],
  InvalidType: [
    'Only PDF and text files can be read',
    'يمكن قراءة ملفات PDF والملفات النصية فقط',
    'Seuls les PDF et les fichiers texte peuvent être lus',
  ],
});

/** A text as it is, or a PDF in Base64. */
interface FileContent {
  content: string;
  /**
   * 0 goes with decoded text, 1 with Base64. Both contents are strings, so whoever receives them
   * needs this to know whether to decode.
   */
  kind: 0 | 1;
}

/**
 * Closes with a `FileContent` once a file has been read, and with nothing on cancel. A refused
 * file leaves the dialog open, so that another can be chosen.
 */
class OcrFileController extends ScreenController<object, FileContent> {
  file: File | undefined;

  async onOcrFileLabelTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    // Where the chooser returns no file, the one chosen before stays.
    if (key === 'file-upload')
      this.file = (await this.app.platform.device.chooseFile('library')) ?? this.file;
    if (key === 'RemovePDF') this.file = undefined;
    if (key === 'cancel') this.close();
    if (key === 'scan' && this.file) await this.#read(this.file);
  }

  async #read(file: File): Promise<void> {
    // Goes by the type that the platform reports, not by the content: a file reported as
    // `text/csv`, or with no type at all, is turned down below.
    const isText = file.type === 'text/plain';
    // Checked before the bytes are fetched, so that a file of another kind is not loaded for
    // nothing.
    if (!isText && file.type !== 'application/pdf') return this.core.showMessage('InvalidType');
    // It may lie in a cloud that is out of reach, or be gone since.
    const bytes = await file.arrayBuffer().catch(() => undefined);
    // Tells a failed read from an empty file: a buffer of length zero is still truthy and goes on.
    if (!bytes) return this.core.showMessage('FileNotReadable');
    // `TextDecoder` reads UTF-8 unless told otherwise. Bytes that do not fit become replacement
    // characters and raise no error, so a text in another encoding arrives with damaged letters.
    if (isText) this.close({ content: new TextDecoder().decode(bytes), kind: 0 });
    else this.close({ content: base64Of(new Uint8Array(bytes)), kind: 1 });
  }
}

/**
 * The `key` of each button must match a name that `onOcrFileLabelTap` compares with.
 */
const ocrFileView = (dialog: OcrFileController): TemplateResult => {
  const { file } = dialog;
  return html`<form ${label({ tap: dialog.onOcrFileLabelTap })}>
    <div class="fields"><div class="field">
      <span id="ocr-file">${dialog.text(names.kinds)}</span>
      <span class="entry">
        <button type="button" key="file-upload" aria-haspopup="dialog" aria-describedby="ocr-file">${file?.name ?? dialog.text(names.choose)}</button>
        ${
          file
            ? html`<button type="button" class="tool" key="RemovePDF" aria-label=${dialog.text(names.remove, file.name)}>${icon('close')}</button>`
            : ''
        }
      </span>
    </div></div>
    <div class="acts">
      <button type="button" class="btn" key="cancel">${dialog.text('cancel')}</button>
      <button class="btn main" key="scan" submitButton ?disabled=${!file}>${dialog.text(names.read)}</button>
    </div>
  </form>`;
};

declare global {
  interface Screens {
    'sales-ocrfile': OcrFileController;
  }
}

export default screen({
  type: 'ocrfile',
  controller: OcrFileController,
  view: ocrFileView,
  titlebar: { title: names.uploadFile },
});
