/** Pictures of technicians. The loyalty service keeps them; this device has them for as long as it shows them. */
import type { App } from '../../app.ts';
import { loyaltyUser } from '../../core/product/notedPayouts.ts';
import type { Resource } from '../../data/sync/loyaltyService.ts';
import texts from './texts.ts';

type PictureId = string | null;

const PHOTO = 'image/jpeg';

export class TechnicianPictures {
  readonly #app: App;
  readonly #addresses = new Map<string, string>();

  constructor(app: App) {
    this.#app = app;
  }

  /** Where an image finds it; nothing before it was read. */
  addressOf(id: PictureId): string | undefined {
    return this.#addresses.get(id ?? '');
  }

  /** Gets those that are not here yet, one after the other. */
  async read(ids: readonly PictureId[]): Promise<void> {
    const { core, data, sync } = this.#app;
    const user = await data.transaction(loyaltyUser);
    if (!user) return;
    for (const ResourceID of ids) {
      if (!ResourceID || this.#addresses.has(ResourceID)) continue;
      const params = { ResourceID };
      const told = await sync.eFoilRequest({ operation: 'Sync/GetResource', params, token: user.Token });
      const content = told.ok && (told.body as Partial<Resource>).ResourceData;
      if (content) this.#keep(ResourceID, content);
      core.redraw();
    }
  }

  #keep(id: string, content: string): void {
    this.#addresses.set(id, `data:${PHOTO};base64,${content}`);
  }

  /** What can be done with the picture of a technician: answers the one that he has then, and nothing where that stays as it is. */
  async ask(id: PictureId, anchor: Element | undefined): Promise<PictureId | undefined> {
    const { core } = this.#app;
    const ways = [
      { way: 'camera', text: core.getText(texts.takePicture) },
      { way: 'library', text: core.getText(texts.choosePicture) },
      ...(id
        ? [
            ...(this.addressOf(id) ? [{ way: 'view', text: core.getText(texts.viewPicture) }] : []),
            { way: 'remove', text: core.getText(texts.removePicture) },
          ]
        : []),
    ];
    const title = core.getText(texts.picture);
    const chosen = await core.showMenuList({
      anchor,
      title,
      rows: ways,
      valueField: 'way',
      displayField: 'text',
    });
    if (chosen?.way === 'view')
      await core.addPanelModal('core-fullimage', { isResource: true, PictureID: this.addressOf(id)! });
    if (chosen?.way === 'remove') return null;
    if (chosen?.way === 'camera') return this.#take(0);
    return chosen?.way === 'library' ? this.#take(1) : undefined;
  }

  async #take(_IsAttachment: 0 | 1): Promise<string | undefined> {
    const { core, data, device, sync } = this.#app;
    const taken = await device.getCameraPictureFoil({ _IsAttachment });
    if (!taken) return undefined;
    if (!taken.ok) return void (await core.showMessage(taken.message));
    const user = await data.transaction(loyaltyUser);
    const { data: ResourceData, pictureId: ResourceID } = taken;
    const resource = { ResourceID, ResourceData, ContentType: PHOTO };
    const isSent = await core.busy('uploadUpdate', async () =>
      sync.uploadResource(user?.Token ?? '', [resource]),
    );
    if (!isSent) return void (await core.showMessage('rewardUntold'));
    this.#keep(ResourceID, ResourceData);
    return ResourceID;
  }
}
