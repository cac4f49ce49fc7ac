namespace Zorv.Screens;

/// <summary>One item that growing costs: how many there are, over all stacks, and how many it takes.</summary>
public sealed class SkillLevelUpIngredient : Behaviour
{
    [Bind] public UINonEquipmentCard card = null!;
    [Bind] public Label amountLabel = null!;

    public bool isEnoughItem { get; private set; }

    public void SetData(ParcelInfo parcel)
    {
        SceneObject.SetActive(true);
        card.SetUI(parcel.Key.Type, parcel.Key.Id, 0, RewardTag.Default, false);
        var own = ZorvAccount.Instance.ItemInventory.GetCountSum(parcel.Key.Id);
        isEnoughItem = own >= parcel.Amount;
        amountLabel.Text = UIService.SetStackCountMaterialApplyTextColor(own, parcel.Amount);
        if (card.TooltipButton is { IsShortcutVisible: true } tooltip)
            tooltip.TargetCount = parcel.Amount;
    }

    public void SetEmpty()
    {
        card.SetEmpty();
        isEnoughItem = true;
        amountLabel.Text = "";
        SceneObject.SetActive(false);
    }

    /// <summary>Fills a row of them with a price's items; gives whether the player has all.</summary>
    public static bool Fill(IReadOnlyList<SkillLevelUpIngredient> places, IReadOnlyList<ParcelInfo> parcels)
    {
        var isEnough = true;
        for (var i = 0; i < places.Count; i++)
        {
            if (i < parcels.Count)
                places[i].SetData(parcels[i]);
            else
                places[i].SetEmpty();
            isEnough &= places[i].isEnoughItem;
        }
        if (places is [var first, ..] && first.Transform.Parent?.SceneObject.GetComponent<Flow>() is Flow row)
        {
            row.HidesInactive = true;
            row.Arrange();
        }
        return isEnough;
    }
}

/// <summary>What a growing step costs, and whether the account can pay it. One question for screens and buttons alike.</summary>
public readonly record struct GrowthPrice(long Gold, IReadOnlyList<ParcelInfo> Items)
{
    public static GrowthPrice Free => new(0, []);

    public static bool TryGet(long recipeIngredientId, out GrowthPrice price)
    {
        price = Free;
        if (DataManager.Get<RecipeData>() is not RecipeData recipes || !recipes.TryGetIngredientData(recipeIngredientId, out var row))
            return false;
        price = new(row.ParcelCost?.Currency?.CurrencyValues.GetValueOrDefault(CurrencyTypes.Gold) ?? 0,
            [.. row.IngredientParcelInfos.Where(static parcel => parcel.Key.Type == ParcelType.Item)]);
        return true;
    }

    public bool HasGold => ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.Gold) >= Gold;
}
