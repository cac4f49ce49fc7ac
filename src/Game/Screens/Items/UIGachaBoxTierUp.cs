/*
 * Turns several boxes into better ones by means of a crafting recipe. Set looks up the recipe of
 * the chosen stack, fills the cards and works out how many can be made; the buttons then move
 * curCount within that range. OnClickTierUp checks the cost of the whole number and starts a chain
 * of requests, each sent after the answer to the one before. When the reward display ends, the
 * popup starts over with what is left of the stack, or closes if the stack is gone.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>Several boxes of one kind become one of the next. The player chooses how many are made.</summary>
public sealed class UIGachaBoxTierUp : UIBase
{
    [Bind] public UINonEquipmentInfo NonEquipmentInfo = null!;
    [Bind] public UINonEquipmentCard NeedMaterialCard = null!, ResultMaterialCard = null!;
    [Bind] public Label CountLabel = null!, CostLabel = null!;
    [Bind] public ButtonActivator PlusButton = null!, MinusButton = null!, MaxButton = null!;
    [Bind] public ZorvButton BackButton = null!, TierUpButton = null!;

    /// <summary>
    /// curCount stays between 1 and maxCount. The cost is the currency for a single craft, 0 if the
    /// recipe asks for none.
    /// </summary>
    private int maxCount = 1, curCount = 1, cost;

    /// <summary>The stack that was chosen; others of its kind count with it.</summary>
    public long ServerId { get; private set; }

    protected override void OnCreate()
    {
        base.OnCreate();
        PlusButton.button!.onClick.Add(OnClickPlus);
        MinusButton.button!.onClick.Add(OnClickMinus);
        MaxButton.button!.onClick.Add(OnClickMax);
        BackButton.onClick.Add(OnBack);
        TierUpButton.onClick.Add(OnClickTierUp);
        this.Hear<EndRewardUI>(_ => HandleEndRewardUI());
    }

    public static bool CanOpen(ItemObject? box) => FindRecipe(box) != null;

    /// <summary>
    /// Gives null unless the box names a recipe that has a result and at least one ingredient other
    /// than currency. Set relies on this when it takes ResultInfos[0] and the first material
    /// without checking again.
    /// </summary>
    private static (RecipeInfo Recipe, RecipeIngredientInfo Ingredients)? FindRecipe(ItemObject? box) =>
        box is { HasRow: true, ItemExcel.TierUpgradeRecipeCraftId: not 0 and var id } && DataManager.Need<RecipeData>() is var recipes
        && recipes.TryGetCraftData(id, out var recipe) && recipe.ResultInfos.Count > 0
        && recipes.TryGetIngredientData(recipe.RecipeIngredientId, out var ingredients)
        && ingredients.IngredientParcelInfos.Exists(IsMaterial)
            ? (recipe, ingredients) : null;

    private static bool IsMaterial(ParcelInfo parcel) => parcel.Key.Type != ParcelType.Currency;

    public void Set(long serverId)
    {
        ServerId = serverId;
        if (ZorvAccount.Instance.ItemInventory.Find(serverId) is not ItemObject box || FindRecipe(box) is not { } found)
            return;
        var material = found.Ingredients.IngredientParcelInfos.Find(IsMaterial)!;
        cost = (int)(found.Ingredients.IngredientParcelInfos.Find(static parcel => !IsMaterial(parcel))?.Amount ?? 0);
        NeedMaterialCard.SetUI(material.Key.Type, material.Key.Id, material.Amount, RewardTag.Default, false);
        var result = found.Recipe.ResultInfos[0].Key;
        ResultMaterialCard.SetUI(result.Type, result.Id, 1, RewardTag.Default, false);
        curCount = 1;
        // Counts all stacks of the kind: 17 boxes at 5 each allow 3. With only 3 boxes the
        // division gives 0, which is raised to 1, and OnClickTierUp then reports the shortage.
        // Math.Max keeps an amount of 0 from dividing by zero.
        maxCount = (int)Math.Clamp(ZorvAccount.Instance.ItemInventory.GetCountSum(box.UniqueId) / Math.Max(1, material.Amount), 1,
            int.MaxValue);
        NonEquipmentInfo.SetData(serverId);
        SetCountButtons();
    }

    private void SetCountButtons()
    {
        CountLabel.Text = curCount.ToString(CultureInfo.InvariantCulture);
        // Multiplied as long, since 3,000 crafts at 1,000,000 each make 3,000,000,000, more than
        // an int holds.
        CostLabel.Text = ((long)curCount * cost).ToString("N0", CultureInfo.InvariantCulture);
        MinusButton.IsActive = curCount > 1;
        // With a maximum of 1 all three buttons are inactive.
        PlusButton.IsActive = MaxButton.IsActive = curCount < maxCount;
    }

    public void OnClickPlus() => Choose(curCount + 1);

    public void OnClickMinus() => Choose(curCount - 1);

    public void OnClickMax() => Choose(maxCount);

    private void Choose(int count)
    {
        // Keeps the range whatever the caller asks for: plus at the maximum and minus at 1 change
        // nothing.
        curCount = Math.Clamp(count, 1, maxCount);
        SetCountButtons();
    }

    public void OnClickTierUp()
    {
        // Looked up again at the click, because the stack may have left the inventory since Set;
        // then nothing is sent.
        if (FindRecipe(ZorvAccount.Instance.ItemInventory.Find(ServerId)) is not { } found)
            return;
        // Multiplied by the chosen number so that the checks cover the whole series: 5 boxes each
        // for 3 crafts need 15.
        var due = found.Ingredients.IngredientParcelInfos.ConvertAll(parcel => new ParcelInfo(parcel.Key, parcel.Amount * curCount));
        // Currency is checked first, so a player short of both is told about the currency, by
        // name.
        if (!ZorvAccount.Instance.HasEnoughObject(due.FindAll(static parcel => !IsMaterial(parcel)), out var lacking))
            UIManager.Instance.OpenMessagePopup("not_enough_currency", DataManager.Need<LocalizeEtcData>()
                .GetName(lacking.Key.Type, lacking.Key.Id));
        else if (!ZorvAccount.Instance.HasEnoughObject(due.FindAll(IsMaterial)))
            UIManager.Instance.OpenMessagePopup("NONEQUIPMENT_TIERUP_INGREDIENT_FAIL");
        else
            SendTierUpReq(found.Recipe, curCount, []);
    }

    /// <summary>
    /// The server makes one at a time, each whole or not at all. What has come is shown together, also when a later one is refused.
    /// </summary>
    private static void SendTierUpReq(RecipeInfo recipe, int left, List<ParcelInfo> made)
    {
        // A choice of 3 sends with left at 3, 2 and 1, and the same list collects what each answer
        // brings. A request without an answer ends the chain, and the reward display opens once,
        // at its end.
        NetworkTaskManager.Send(new RecipeCraftNetworkTask
        {
            CraftUniqueId = recipe.UniqueId,
            IngredientUniqueId = recipe.RecipeIngredientId,
        }, task =>
        {
            made.AddRange(UIService.ParcelResultDBToParcelInfos(task.Response?.ParcelResultDB));
            if (task.IsAnswered && left > 1)
                SendTierUpReq(recipe, left - 1, made);
            else
                UIService.ShowRewardUI(made, null, null);
        });
    }

    private void HandleEndRewardUI()
    {
        // Set also puts the count back to 1 and works out the maximum from the boxes that remain.
        if (ZorvAccount.Instance.ItemInventory.Find(ServerId) != null)
            Set(ServerId);
        else
            OnBack();
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        if (ZorvAccount.Instance.ItemInventory.All.FirstOrDefault(CanOpen) is ItemObject box)
            Set(box.ServerId);
    }
}
