/*
 * Lets the player pick a recipe, feed materials to it and start the exchange in the slot given to
 * Initialized. RefreshRecipes sends the recipes through the sort control to OnSort, which fills
 * the list; a click on a row comes back through Chosen to Select. Select sets up the node and the
 * materials, and each change of the materials runs AssetConsumption, which works out the number of
 * copies, the price and whether the start button shows. Starting goes through a question, a
 * network task and a closing animation, after which the screen goes back.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>Turns materials into copies of one thing: a recipe on the left, what it takes on the right.</summary>
public sealed class UIShiftingCraft : UIBase
{
    [Bind] public ShiftingCraftRecipeScrollViewController recipes = null!;
    [Bind] public UIShiftingCraftRecipeSort recipeSort = null!;
    [Bind] public ZorvButton favoritesButton = null!;
    [Bind] public SceneObject favoritesIcon = null!, favoritesDisableIcon = null!, noHasFavoriteListMessage = null!;
    [Bind] public CraftMaterials materials = null!;
    [Bind] public UIShiftingCraftNode node = null!;
    [Bind] public Label rewardName = null!, costLabel = null!, keyStoneLabel = null!, expLabel = null!;
    [Bind] public Picture keyStoneImage = null!;
    [Bind] public ZorvButton startCraftBtn = null!;
    [Bind] public SceneObject disableStartCraftBtn = null!;

    /// <summary>What is shown when the work begins.</summary>
    [Bind] public ClipPlayer made = null!;
    [Bind] public Picture madeTexture = null!;

    private ShiftingCraftRecipeExcelInfo? recipe;
    /// <summary>
    /// canCraftCount lies between 0 and Capacity for ordinary amounts. AssetConsumption alone sets
    /// it; the start check and the question both rely on it.
    /// </summary>
    private long slotId, canCraftCount;

    private static ZorvAccount Account => ZorvAccount.Instance;

    private static long Capacity => ConstData.CommonData.ShiftingCraftSlotMaxCapacity;

    protected override void OnCreate()
    {
        base.OnCreate();
        startCraftBtn.onClick.Add(OnClickStartCraft);
        materials.Changed += AssetConsumption;
        recipes.Chosen += Select;
        favoritesButton.onClick.Add(OnChangedfavoritesStateButton);
    }

    public void Initialized(long slotId) => this.slotId = slotId;

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        UIManager.Instance.RecordLogEnterUI(Name);
        RefreshRecipes();
        // The list must be filled by now, since the first row as sorted becomes the choice. With
        // an empty list nothing is chosen here.
        if (recipes.Item(0) is ShiftingCraftRecipeExcelInfo first)
            Select(first);
    }

    // Recipes.

    private static ShiftingCraftRecipeFavorites Favorites => ClientSaveDataRepository.Instance.Get<ShiftingCraftRecipeFavorites>();

    private void RefreshRecipes()
    {
        var (favorites, choice) = (Favorites, ClientSaveDataRepository.Instance.Get<ShiftingCraftRecipeSortingSaveData1>());
        favoritesIcon.SetActive(favorites.IsOnlyFavoritesList);
        favoritesDisableIcon.SetActive(!favorites.IsOnlyFavoritesList);
        // The favourites filter is applied before sorting, so the sort control only gets recipes
        // that pass it. With the switch off, each recipe passes.
        var all = DataManager.Need<CraftData>().GetShiftingCraftRecipeExcelInfoList()
            .Where(recipe => !favorites.IsOnlyFavoritesList || favorites.IsFavoritesRecipe(recipe.Id)).ToList();
        recipeSort.Initialize(all, CraftSortingService.ShiftingRecipeSortingList, OnSort, choice.SortingRule, choice.SortingOrder,
            choice.RecipeFilter);
    }

    private void OnSort(List<ShiftingCraftRecipeExcelInfo> shown, SortingRule rule)
    {
        recipes.ClearItems();
        recipes.AddItems(shown);
        recipes.ResetScroll();
        noHasFavoriteListMessage.SetActive(shown.Count == 0);
    }

    private void OnChangedfavoritesStateButton()
    {
        // The switch must be flipped before RefreshRecipes, which reads it again for both icons
        // and the filter. The chosen recipe stays chosen, even if the new list leaves it out.
        Favorites.IsOnlyFavoritesList = !Favorites.IsOnlyFavoritesList;
        Favorites.Save();
        RefreshRecipes();
    }

    // Materials.

    private void Select(ShiftingCraftRecipeExcelInfo chosen)
    {
        // Set first, because AssetConsumption reads it whenever the materials change. The node
        // also gets the recipe before materials.Show, as it needs the experience for each copy to
        // turn an amount into a filling.
        recipe = chosen;
        // Must precede Refresh: the rows compare their own Id with this one to show which is
        // chosen.
        recipes.Selected = chosen.Id;
        recipes.Refresh();
        node.SetData(chosen);
        rewardName.Text = DataManager.Need<LocalizeEtcData>().GetName(chosen.CraftReward);
        ShopIcons.Show(keyStoneImage, chosen.KeyStoneInfoForCraft.Key);
        materials.Show(CraftType.ShiftingCraft, chosen.Tags, chosen.CraftReward.Key);
    }

    /// <summary>How many copies the chosen materials make, and what those cost.</summary>
    private void AssetConsumption()
    {
        if (recipe == null)
            return;
        var (exp, each) = (materials.Exp, recipe.RequiredExpForEach);
        // Whole copies only: with 250 experience at 100 each it is 2, and the remaining 50 make
        // nothing. A recipe that asks for 0 gives 0 copies instead of a division by zero.
        canCraftCount = each == 0 ? 0 : Math.Min(exp / each, Capacity);
        materials.IsEnough = canCraftCount >= Capacity;
        // Costs are shown for at least one copy, so the player sees a price before enough
        // materials are in. This number is only for display and price; starting still asks for
        // canCraftCount above 0.
        var shown = Math.Max(1, canCraftCount);
        node.PlayNodeAnimationDirecting(exp);
        // The second number is the goal of the next copy, until the capacity is reached. At 100
        // each, 250 shows as 250/300; with a capacity of 10, 1050 shows as 1050/1000, as there is
        // no eleventh copy to aim for.
        expLabel.Text = string.Create(CultureInfo.InvariantCulture, $"{exp}/{(canCraftCount + (canCraftCount < Capacity ? 1 : 0)) * each}");
        var (gold, stones) = (recipe.GoldCostWithCraftingCount(shown), recipe.KeyStoneInfoForCraftWithCraftingCount(shown));
        costLabel.Text = UIService.SetRequierCostApplyTextColor(gold.Amount);
        keyStoneLabel.Text = UIService.SetStackCountMaterialApplyTextColor(Account.ItemInventory.GetCountSum(stones.Key.Id), stones.Amount);
        materials.Cost = [gold, stones];
        // Needs one whole copy and enough gold and key stones for all copies. The two start
        // buttons are exact opposites, so one of them is always shown.
        var canStart = canCraftCount > 0 && Account.HasEnoughObject([gold, stones]);
        startCraftBtn.SceneObject.SetActive(canStart);
        disableStartCraftBtn.SetActive(!canStart);
    }

    public void OnClickStartCraft()
    {
        if (canCraftCount > 0 && recipe != null)
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeOkCancel(Question(recipe), Start, null));
    }

    /// <summary>Tells how long it takes, and when some of the materials would be wasted.</summary>
    private string Question(ShiftingCraftRecipeExcelInfo chosen)
    {
        CraftService.TryGetShiftingCraftRewardRarity(chosen.Id, out var rarity);
        // The duration for one copy depends on the rarity of the reward and is multiplied by the
        // number of copies.
        var duration = TimeSpan.FromMilliseconds(canCraftCount * ConstData.CommonData.ShiftingCraftDuration((int)rarity));
        // Equal amounts mean that nothing is left over. With 250 put in at 100 each, two copies
        // use 200, so the text that warns of too much is taken.
        var key = materials.Exp == canCraftCount * chosen.RequiredExpForEach ? "ShiftingCraft_Ingredient_Confirm_"
            : "ShiftingCraft_Ingredient_Too_Much_";
        // Total hours are used so that days aren't lost: 25 hours and 30 minutes gives 25 and 30.
        // Below one hour only the minutes are told, and seconds are dropped.
        return duration.TotalHours >= 1 ? ScreenLooks.Localize(key + "Hour", (int)duration.TotalHours, duration.Minutes)
            : ScreenLooks.Localize(key + "Minute", duration.Minutes);
    }

    /// <summary>
    /// Runs when the question is confirmed; OnClickStartCraft has checked the recipe before asking.
    /// The stacks are taken from the materials as the request is built. The animation waits for an
    /// answered task, and is left out if the screen is gone by then.
    /// </summary>
    private void Start() => NetworkTaskManager.Send(new CraftShiftingBeginProcessNetworkTask
    {
        CraftShiftingSlotId = slotId,
        CraftShiftingRecipeId = recipe!.Id,
        ConsumeDB = new ConsumeRequestDB(materials.TakeStacks()),
    }, task =>
    {
        if (this != null && task.IsAnswered)
            StartRoutine(Co_CraftBegin());
    });

    /// <summary>A touch ends the show.</summary>
    private IEnumerator Co_CraftBegin()
    {
        // Input is held for the whole animation and released when the block ends, before the
        // screen goes back. The touch that ends it early is read through InputWrapper.
        using (InputProtecter.Hold(InputLayer.Temp1))
        {
            node.ResetNode();
            UIService.SetParcelTexture(madeTexture, null, recipe!.CraftReward, out _);
            SoundManager.Instance.PlayUISound("CRAFT_BEGIN");
            made.SceneObject.SetActive(true);
            Utility.PlayAnimation(made, "UIAni_ShiftingCraft_Complete", false);
            made.Sample();
            yield return UINodeMap.Co_Wait(made, "UIAni_ShiftingCraft_Complete", InputWrapper.GetTouchDown);
            made.SceneObject.SetActive(false);
        }
        OnBack();
    }

    public override void Sample() => SampleAccount.Fill();

    /// <summary>
    /// Needs a chosen recipe, since the animation shows its reward.
    /// </summary>
    public void SampleMade() => StartRoutine(Co_CraftBegin());
}

/// <summary>
/// Links the rows with the screen: a row calls Choose, the screen hears Chosen and writes Selected,
/// and the rows read Selected when they are drawn.
/// </summary>
public sealed class ShiftingCraftRecipeScrollViewController : ScrollViewController<ShiftingCraftRecipeExcelInfo>
{
    public event Action<ShiftingCraftRecipeExcelInfo>? Chosen;

    public long Selected { get; set; }

    public void Choose(ShiftingCraftRecipeExcelInfo recipe) => Chosen?.Invoke(recipe);
}

public sealed class UICraftRecipeListItem : ScrollViewElement<ShiftingCraftRecipeExcelInfo>
{
    [Bind] public UISmallParcelCard parcel = null!;
    [Bind] public Label recipeName = null!;
    [Bind] public ZorvButton selectBtn = null!;
    [Bind] public SceneObject selected = null!;
    [Bind] public ZorvButton favoritesMark = null!;
    [Bind] public SceneObject markedIcon = null!;

    /// <summary>
    /// The handlers are added once and read this at the click, so they act on the recipe that
    /// SetData gave last. Until then it is null and clicks do nothing.
    /// </summary>
    private ShiftingCraftRecipeExcelInfo? recipeData;

    private static ShiftingCraftRecipeFavorites Favorites => ClientSaveDataRepository.Instance.Get<ShiftingCraftRecipeFavorites>();

    /// <summary>
    /// Null under any other controller; then a click chooses nothing and the row isn't marked as
    /// selected.
    /// </summary>
    private ShiftingCraftRecipeScrollViewController? List => controller as ShiftingCraftRecipeScrollViewController;

    protected override void OnCreate()
    {
        base.OnCreate();
        selectBtn.onClick.Add(() =>
        {
            if (recipeData != null)
                List?.Choose(recipeData);
        });
        favoritesMark.onClick.Add(OnClickFavorites);
    }

    /// <summary>One that is no favourite any more stays in the list until that is shown anew.</summary>
    private void OnClickFavorites()
    {
        if (recipeData == null)
            return;
        // The new state is worked out before Add changes the stored one, and the same value goes
        // to the store and the icon, so the two agree.
        var isMarked = !Favorites.IsFavoritesRecipe(recipeData.Id);
        Favorites.Add(recipeData.Id, isMarked);
        Favorites.Save();
        markedIcon.SetActive(isMarked);
    }

    public override void SetData(ShiftingCraftRecipeExcelInfo item)
    {
        recipeData = item;
        parcel.Init(item.CraftReward, RewardTag.Default);
        recipeName.Text = DataManager.Need<LocalizeEtcData>().GetName(item.CraftReward);
        selected.SetActive(List?.Selected == item.Id);
        markedIcon.SetActive(Favorites.IsFavoritesRecipe(item.Id));
    }
}
