/** A push service as tests need it: it says what a test makes it say, to whom has registered last. */
import type { PushListener, PushOptions, PushService } from './push.ts';

export class TestPush implements PushService {
  senderID = '';
  listener: PushListener | undefined;

  register({ senderID }: PushOptions, listener: PushListener): void {
    this.senderID = senderID;
    this.listener = listener;
  }
}
