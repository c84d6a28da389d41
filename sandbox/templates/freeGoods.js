// For so many units of some items, free goods: of one item, of several to choose among, or of certain batches. Perhaps a share of the
// price comes off as well.

(class FreeGoods {
  setParameter(json) {
    const names = JSON.parse(json).ParametersList.map(({ Name, ValueJsonData }) => [Name, ValueJsonData]);
    Object.assign(this, Object.fromEntries(names));
  }

  calculate({ ItemList }, answer) {
    const bought = ItemList.filter(({ ItemId }) => this.BuyItems.includes(ItemId));
    const quantity = bought.reduce((sum, { ItemQty }) => sum + ItemQty, 0);
    const times = Math.floor(quantity / this.BuyQuantity);
    const free = {
      Items: this.FreeItems ?? [],
      Batchs: this.FreeBatches ?? [],
      Quantity: times * this.FreeQuantity,
      OutputPackingUnit: this.OutputPackingUnit,
      CanMix: true,
    };
    const off = bought.map(({ ItemId, ItemQtyPriceVal }) => ({
      Items: [ItemId],
      Discount: ItemQtyPriceVal * this.DiscountPer,
    }));
    answer({
      proOutput: times > 0 ? [free, ...(this.DiscountPer ? off : [])] : [],
      proInput: bought.map(({ ItemId, ItemQty }) => ({ ItemId, InputQty: ItemQty })),
      proRatio: times,
    });
  }

  getItems() {
    return this.BuyItems;
  }
});
