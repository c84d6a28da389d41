// For every so much spent on some items, points in a loyalty programme; perhaps only so many times in a period.

(class Points {
  setParameter(json) {
    const names = JSON.parse(json).ParametersList.map(({ Name, ValueJsonData }) => [Name, ValueJsonData]);
    Object.assign(this, Object.fromEntries(names));
  }

  calculate({ ItemList, AccumulatedRatio = 0 }, answer) {
    const bought = ItemList.filter(({ ItemId }) => this.BuyItems.includes(ItemId));
    const spent = bought.reduce((sum, { ItemQtyPriceVal }) => sum + ItemQtyPriceVal, 0);
    const left = (this.MaxTimes ?? Infinity) - AccumulatedRatio;
    const times = Math.min(Math.floor(spent / this.BuyValue), left);
    const points = { LoyaltyProgramID: this.OutputLoyaltyProgramID, Quantity: times * this.Points };
    answer({
      proOutput: times > 0 ? [points] : [],
      proInput: bought.map(({ ItemId, ItemQtyPriceVal }) => ({ ItemId, InputValue: ItemQtyPriceVal })),
      proRatio: Math.max(times, 0),
    });
  }

  getItems() {
    return this.BuyItems;
  }
});
