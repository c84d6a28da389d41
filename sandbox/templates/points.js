// For every so much spent, points in a loyalty programme: so many times in a period, where the promotion looks back on one.

(class Points {
  setParameter(json) {
    const names = JSON.parse(json).ParametersList.map(({ Name, ValueJsonData }) => [Name, ValueJsonData]);
    Object.assign(this, Object.fromEntries(names));
  }

  calculate({ ItemList, AccumulatedRatio = 0 }, answer) {
    const spent = ItemList.reduce((sum, { ItemQtyPriceVal }) => sum + ItemQtyPriceVal, 0);
    const left = (this.MaxTimes ?? Infinity) - AccumulatedRatio;
    const times = Math.min(Math.floor(spent / this.BuyValue), left);
    const points = { LoyaltyProgramID: this.OutputLoyaltyProgramID, Quantity: times * this.Points };
    answer({
      proOutput: times > 0 ? [points] : [],
      proInput: ItemList.map(({ ItemId, ItemQtyPriceVal }) => ({ ItemId, InputValue: ItemQtyPriceVal })),
      proRatio: Math.max(times, 0),
    });
  }

  getItems() {
    return [];
  }

  getItemsMode() {
    return 2;
  }
});
