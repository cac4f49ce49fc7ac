/*
 * Compares the cafe's current rank with the next one, shows the ingredients and gold the step
 * takes, and sends the rank-up request. Refresh runs on every enable and works everything out anew
 * from the account and the tables, filling the two stat displays and the recipe slots. Each slot
 * answers whether its ingredient suffices, and those answers together with the gold decide whether
 * the button is active. Refresh also leaves recipeIngredientId behind, from which OnClickRankUp
 * builds what is to be consumed. UICafeRankUpResult is a screen of its own that reads the rank
 * from the account when it opens.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>What the next rank of the cafe brings, and what it costs.</summary>
public sealed class UICafeRankUpPopup : Behaviour
{
    [Bind] public CafeRankStatDisplay from = null!;
    [Bind] public CafeRankStatDisplay to = null!;
    [Bind] public ZorvButton closeRankButton = null!;
    [Bind] public ButtonActivator rankupButton = null!;
    [Bind] public Label goldLabel = null!;
    [Bind] public Label NotEnoughLabel = null!;
    [Bind] public UICafeRankUpRecipeSlot[] ingredientSlots = [];

    /// <summary>
    /// Set by Refresh, and 0 when the current rank's recipe isn't found; a click uses the value of
    /// the last refresh.
    /// </summary>
    private long recipeIngredientId;

    private static ZorvAccount Account => ZorvAccount.Instance;

    protected override void OnCreate()
    {
        closeRankButton.onClick.Add(() => SceneObject.SetActive(false));
        rankupButton.onClick.Add(OnClickRankUp);
    }

    protected override void OnEnable() => Refresh();

    public void Refresh()
    {
        var table = DataManager.Need<CafeData>();
        // Both rows are needed for the comparison, so at the last rank of the table, where rank +
        // 1 finds nothing, the popup hides itself. The same happens while no cafe is cached.
        if (Account.CafeInfo.myCafeCache is not CafeDB cafe || !table.TryGetCafeRank(cafe.CafeRank, out var now)
            || !table.TryGetCafeRank(cafe.CafeRank + 1, out var next))
        {
            SceneObject.SetActive(false);
            return;
        }
        // Both sides get the same comfort, so the production figures differ by rank alone.
        var comfort = CafeService.CalcComfort(cafe);
        from.SetData(now, comfort);
        to.SetData(next, comfort);
        // The recipe hangs on the current rank's row, not on the next one's: going from 3 to 4
        // costs what row 3 names.
        recipeIngredientId = DataManager.Need<RecipeData>().TryGetCraftData(now.RecipeId, out var recipe) ? recipe.RecipeIngredientId : 0;
        // A failed lookup gives an empty list, so the steps below need no special case: no
        // materials and a gold sum of 0.
        var costs = DataManager.Need<RecipeData>().TryGetIngredientData(recipeIngredientId, out var cost) ? cost.IngredientParcelInfos : [];
        var materials = costs.FindAll(static parcel => parcel.Key.Type != ParcelType.Currency);
        var gold = costs.Where(static parcel => parcel.Key == new ParcelKeyPair(ParcelType.Currency, (long)CurrencyTypes.Gold))
            .Sum(static parcel => parcel.Amount);
        var hasMaterials = true;
        // The &= doesn't short-circuit, so each slot is redrawn even after one has come up short.
        // Past the end of the list the slot gets null: with two materials and four slots the last
        // two show as empty and count as satisfied.
        for (var i = 0; i < ingredientSlots.Length; i++)
            hasMaterials &= ingredientSlots[i].SetData(materials.ElementAtOrDefault(i));
        var hasGold = Account.GetCurrentCurrency(CurrencyTypes.Gold) >= gold;
        // The colour goes into the text as a tag in front of the number: 1500000 that can be paid
        // reads [FFFFFF]1,500,000.
        goldLabel.Text = (hasGold ? "[FFFFFF]" : "[FF0000]") + gold.ToString("N0", CultureInfo.InvariantCulture);
        rankupButton.IsActive = hasMaterials && hasGold;
        NotEnoughLabel.Text = hasMaterials && hasGold ? "" : UIService.GetNotEnoughMessage(hasGold, hasMaterials);
    }

    /// <summary>Something may have been spent since the costs were shown.</summary>
    private void OnClickRankUp()
    {
        if (!Account.TryCreateConsumeRequestDB(recipeIngredientId, out var consumed))
        {
            // No request leaves without the consume data; the popup is redrawn from the account
            // instead.
            Refresh();
            return;
        }
        NetworkTaskManager.Send(new CafeRankUpNetworkTask { ConsumeDB = consumed }, _ =>
        {
            // The answer can come when the popup is gone or hidden, so it is redrawn only while
            // active. A hidden one is refreshed by OnEnable when it is shown again.
            if (this != null && SceneObject.ActiveInHierarchy)
                Refresh();
        });
    }
}

public sealed class CafeRankStatDisplay : Behaviour
{
    [Bind] public Label rank = null!;
    [Bind] public Label maxStudentCount = null!;
    [Bind] public Label maxComfort = null!;
    [Bind] public Label maxTag = null!;
    [Bind] public Label productionAP = null!;
    [Bind] public Label productionGold = null!;
    [Bind] public Label storageAP = null!;
    [Bind] public Label storageGold = null!;

    public void SetData(CafeRankExcel row, long comfort)
    {
        rank.Text = $"{row.Rank}";
        maxStudentCount.Text = $"{row.CharacterVisitMax}";
        maxComfort.Text = $"{row.ComfortMax}";
        maxTag.Text = $"{row.TagCountMax}";
        // The hourly and the stored amounts both follow from rank and comfort, and come out as one
        // value per currency.
        CafeService.CalcCafeProductionPerHour(row.Rank, comfort, out var perHour, out var max);
        var (produced, stored) = (CafeService.GetActualValues(perHour), CafeService.GetActualValues(max));
        productionAP.Text = Of(produced, CurrencyTypes.ActionPoint);
        productionGold.Text = Of(produced, CurrencyTypes.Gold);
        storageAP.Text = Of(stored, CurrencyTypes.ActionPoint);
        storageGold.Text = Of(stored, CurrencyTypes.Gold);
    }

    /// <summary>
    /// A missing dictionary or currency reads as 0. At most two decimals are kept and trailing
    /// zeros dropped: 1234.5 becomes 1,234.5 and 12 stays 12.
    /// </summary>
    private static string Of(Dictionary<CurrencyTypes, double>? values, CurrencyTypes type) =>
        (values?.GetValueOrDefault(type) ?? 0).ToString("#,0.##", CultureInfo.InvariantCulture);
}

public sealed class UICafeRankUpRecipeSlot : Behaviour
{
    [Bind] public UISmallParcelCard card = null!;
    [Bind] public SceneObject normal = null!;
    [Bind] public SceneObject empty = null!;
    [Bind] public Label countLabel = null!;

    /// <summary>Whether there is enough of it; nothing is always enough.</summary>
    public bool SetData(ParcelInfo? ingredient)
    {
        normal.SetActive(ingredient != null);
        empty.SetActive(ingredient == null);
        if (ingredient == null)
            return true;
        var owned = ZorvAccount.Instance.ItemInventory.GetCountSum(ingredient.Key.Id);
        // The card is given an amount of 0; owned and needed counts stand on countLabel.
        card.Init(new ParcelInfo(ingredient.Key, 0), RewardTag.Default);
        countLabel.Text = UIService.SetStackCountMaterialApplyTextColor(owned, ingredient.Amount);
        return owned >= ingredient.Amount;
    }
}

/// <summary>The cafe has a new rank.</summary>
public sealed class UICafeRankUpResult : UIBase
{
    [Bind] public Label rankLabel = null!;
    [Bind] public Label studentsLabel = null!;
    [Bind] public ZorvButton button = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        button.onClick.Add(OnBack);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // Without a cached cafe the rank falls back to 0, and a rank that has no row leaves the
        // students label blank.
        var rank = ZorvAccount.Instance.CafeInfo.myCafeCache?.CafeRank ?? 0;
        rankLabel.Text = $"{rank}";
        studentsLabel.Text = DataManager.Need<CafeData>().TryGetCafeRank(rank, out var row) ? $"{row.CharacterVisitMax}" : "";
    }

    public override void Sample() => SampleCafe.Fill();
}
