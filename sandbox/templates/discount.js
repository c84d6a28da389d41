// From some value on, a share of it is taken off each item: of the named ones, or of all.

(class Discount {
  setParameter(json) {
    const names = JSON.parse(json).ParametersList.map(({ Name, ValueJsonData }) => [Name, ValueJsonData]);
    Object.assign(this, Object.fromEntries(names));
  }

  calculate({ ItemList }, answer) {
    const bought = this.BuyItems ? ItemList.filter(({ ItemId }) => this.BuyItems.includes(ItemId)) : ItemList;
    const worth = ({ ItemQtyPriceVal, ItemDiscountVal }) => ItemQtyPriceVal - ItemDiscountVal;
    const isEarned = bought.reduce((sum, item) => sum + worth(item), 0) >= this.BuyValue;
    const off = (item) => ({ Items: [item.ItemId], Discount: worth(item) * this.DiscountPer });
    answer({
      proOutput: isEarned ? bought.map(off) : [],
      proInput: bought.map((item) => ({ ItemId: item.ItemId, InputValue: worth(item) })),
      proRatio: isEarned ? 1 : 0,
    });
  }

  getItems() {
    return this.BuyItems ?? [];
  }

  getItemsMode() {
    return this.BuyItems ? 1 : 2;
  }
});
