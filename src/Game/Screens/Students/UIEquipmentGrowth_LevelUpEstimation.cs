/*
 * Lets the player choose materials for a worn piece and previews the level, stats and price they
 * lead to. SetData fills a pool of slots from the storage, and SetUI works out the preview from
 * the slots' counts, again after each ClickExpendablesMessage and after the automatic choice.
 * OnClickLevelUp locks the parent screen's input and sends the chosen counts; the answer either
 * starts the parent's CoPresent, which ends by refilling the screen, or gives the input back. The
 * slots in turn ask this panel, through CanAddIngredient and EstimatedLevel, whether more may be
 * added.
 */
namespace Zorv.Screens;

/// <summary>Feeds a worn piece with stones and other pieces.</summary>
public sealed class UIEquipmentGrowth_LevelUpEstimation : Behaviour
{
    [Bind] public UIEquipmentExpExpendables expendablePrefab = null!;
    [Bind] public Grid grid = null!;
    [Bind] public ScrollView scrollView = null!;
    [Bind] public UIEquipmentInfo EquipmentInfo = null!;
    [Bind] public Label LevelEstimatedText = null!, CostText = null!;
    [Bind(Optional = true)] public Label? ExpText, NotEnoughLabel;

    /// <summary>What the purse keeps, or why nothing can be chosen.</summary>
    [Bind] public Label PurseText = null!;
    [Bind] public Slider LevelGaugeEstimated = null!;
    [Bind(Optional = true)] public SceneObject? NoIngredientToConsume, DisableAutoSelectButton, LevelUpDisableButton;
    [Bind] public HeroStatTypeValueDisplay[] LevelStat_Estimateds = [];
    [Bind] public ZorvButton LevelUpButton = null!, AutoSelectButton = null!;
    [Bind(Optional = true)] public ClipPlayer? UpGradeEffect;

    /// <summary>The part of the effect that only a new level shows.</summary>
    [Bind(Optional = true)] public SceneObject? levelDone;

    /// <summary>
    /// A pool that grows and is not cut back; slots beyond the present materials are hidden, so
    /// read it through Shown when counting.
    /// </summary>
    private readonly List<UIEquipmentExpExpendables> ExpendableSlotList = [];
    private UIEquipmentGrowth equipmentGrowth = null!;
    private EquipmentObject? equipToGrow;
    private int levelChanged, slotIndex;
    /// <summary>
    /// The price from the last SetUI, which OnClickLevelUp checks once more before sending.
    /// </summary>
    private long cost;

    /// <summary>The text that stands while nothing is chosen.</summary>
    private string unchosen = "";

    public EquipmentObject? AssetObjectToGrow => equipToGrow;

    /// <summary>As far as the chosen materials bring it.</summary>
    public int EstimatedLevel => levelChanged;

    private static ZorvAccount Account => ZorvAccount.Instance;

    private static long Gold => Account.GetCurrentCurrency(CurrencyTypes.Gold);

    protected override void OnCreate()
    {
        equipmentGrowth = GetComponentInParent<UIEquipmentGrowth>()!;
        LevelUpButton.onClick.Add(OnClickLevelUp);
        AutoSelectButton.onClick.Add(OnClickAutoSelect);
        this.Hear<ClickExpendablesMessage>(_ => SetUI());
        // Also a refusal gives the input back.
        this.Hear<EquipmentGrowthResponseMessage>(answer =>
        {
            if (answer.Error == WebAPIErrorCode.None)
                StartRoutine(equipmentGrowth.CoPresent(UpGradeEffect, slotIndex));
            else
                equipmentGrowth.CanInput(true);
        });
    }

    public void SetData(EquipmentObject equipment, int index)
    {
        equipToGrow = equipment;
        slotIndex = index;
        levelChanged = equipment.Level;
        EquipmentInfo.SetData(equipment);
        Utility.SetActive(UpGradeEffect, false);
        InitIngredients(equipment);
        var stones = Shown.Where(static slot => slot.IsStone).ToList();
        // Automatic choice needs gold for at least one stone, the one that feeds least. With
        // stones of 50 and 200 exp, the price of 50 decides.
        var canSelect = equipment.CanLevelUp() && stones.Count > 0
            && Gold >= EquipmentDBService.LevelUpCurrencyRequired(stones.Min(static slot => slot.GetFeedExp()));
        Utility.SetActive(AutoSelectButton, canSelect);
        if (DisableAutoSelectButton != null)
            DisableAutoSelectButton.SetActive(!canSelect);
        // Must be set before SetUI, which writes it into PurseText while nothing is chosen.
        unchosen = UIService.GetUnchosenMessage(canSelect, stones.Count > 0, Shown.Any());
        SetUI();
    }

    private IEnumerable<UIEquipmentExpExpendables> Shown => ExpendableSlotList.Where(static slot => slot.SceneObject.ActiveSelf);

    private void InitIngredients(EquipmentObject target)
    {
        expendablePrefab.SceneObject.SetActive(false);
        // Locked pieces, empty stacks and items that serve weapon growth are not offered as food.
        var stored = Account.EquipmentInventory.GetEquipmentsInStorage()
            .FindAll(static piece => piece is { IsLocked: false, StackCount: > 0 }
                && !WeaponDBService.IsUsableItemForWeaponExpGrowth(piece.UniqueId));
        // Stones lead, highest UniqueId first; other pieces follow in the order the storage gave
        // them.
        List<EquipmentObject> pieces = [.. stored.Where(static piece => piece.Category == EquipmentCategory.Exp)
            .OrderByDescending(static piece => piece.UniqueId), .. stored.Where(static piece => piece.Category != EquipmentCategory.Exp)];
        while (ExpendableSlotList.Count < pieces.Count)
            ExpendableSlotList.Add(Utility.InstanceWithTemplate(expendablePrefab, grid.Transform));
        for (var i = 0; i < ExpendableSlotList.Count; i++)
        {
            // Slots left over from a longer list are switched off here, which takes them out of
            // Shown and so out of the sums and the request.
            ExpendableSlotList[i].SceneObject.SetActive(i < pieces.Count);
            // The owner is set before SetData, because the slot asks it about limits.
            ExpendableSlotList[i].EquipmentGrowth_LevelUpEstimation = this;
            if (i < pieces.Count)
                ExpendableSlotList[i].SetData(pieces[i], new(ParcelType.Equipment, pieces[i].UniqueId), target);
        }
        grid.Reposition();
        scrollView.ResetPosition();
        if (NoIngredientToConsume != null)
            NoIngredientToConsume.SetActive(pieces.Count == 0);
    }

    /// <summary>
    /// Keyed by ServerId with the chosen count as value. ToDictionary throws on a repeated key, so
    /// two shown slots must not stand for the same stored stack.
    /// </summary>
    public Dictionary<long, long> IngredientDict =>
        Shown.Where(static slot => slot is { InputCount: > 0, ServerId: > 0 })
        .ToDictionary(static slot => slot.ServerId, static slot => slot.InputCount);

    /// <summary>
    /// Without a piece the comparison with null is false, so nothing can be added. The count must
    /// lie below the limit before adding: at a limit of 100, a sum of 99 lets one more in and 100
    /// refuses.
    /// </summary>
    public bool CanAddIngredient() =>
        levelChanged < equipToGrow?.MaxLevel && Shown.Sum(static slot => slot.InputCount) < ConstData.CommonData.ExpEquipInsertLimit;

    /// <summary>By the rules that the server settles with: what the highest level can't use is not paid.</summary>
    private void SetUI()
    {
        if (equipToGrow is not EquipmentObject piece)
            return;
        var fed = Shown.Sum(static slot => slot.InputCount * slot.GetFeedExp());
        // With nothing fed these starting values stand, and the preview shows the piece as it is.
        var (level, exp, over) = (piece.Level, piece.Exp, 0L);
        if (fed > 0)
            EquipmentDBService.TryGetCalcLevelAndExpAfterFeedExp(piece.DB, fed, out level, out exp, out over);
        levelChanged = level;
        // Exp beyond the highest level is taken off before pricing: 500 fed with 120 over is
        // priced as 380.
        cost = EquipmentDBService.LevelUpCurrencyRequired(fed - over);
        var (need, isSame, isMax) = (DataManager.Need<EquipmentItemData>().GetRequiredExpToLevelUp(level, (int)piece.Tier),
            level == piece.Level, level >= piece.MaxLevel);
        CostText.Text = UIService.SetRequierCostApplyTextColor(cost);
        LevelEstimatedText.Text = UIService.GetColorTagForStat(isSame) + UIService.GetParcelLevelText(level);
        if (ExpText != null)
            ExpText.Text = isMax ? "MAX" : $"{exp}/{need}";
        // The gauge is full at the highest level. Below it, 30 of 120 exp gives 0.25, and a need
        // of zero gives 0 instead of a division by zero.
        LevelGaugeEstimated.Value = isMax ? 1 : need > 0 ? (float)exp / need : 0;
        var stats = piece.EquipmentStatExcel;
        // Displays beyond the piece's number of stats, or without a stat row, are emptied so that
        // no earlier piece's values remain.
        for (var i = 0; i < LevelStat_Estimateds.Length; i++)
            if (!stats.IsEmpty && i < stats.StatTypeLength)
                LevelStat_Estimateds[i].Set(stats.StatType(i),
                    BattleEntityStatFactory.CalcEquipmentLevelStat(stats.StatLevelUpType, stats.MinStat(i), stats.MaxStat(i), level,
                        piece.MaxLevel), UIService.GetColorTagForStat(isSame));
            else
                LevelStat_Estimateds[i].SetEmptyStat();
        var isEnough = Gold >= cost;
        if (NotEnoughLabel != null)
            NotEnoughLabel.Text = piece.CanLevelUp() ? UIService.GetNotEnoughMessage(isEnough) : "";
        PurseText.Text = piece.CanLevelUp() ? UIService.GetPurseMessage(fed > 0, cost, unchosen) : "";
        // The button needs a piece that can level, something fed and enough gold; its disabled
        // twin shows the opposite.
        var canGrow = piece.CanLevelUp() && fed > 0 && isEnough;
        Utility.SetActive(LevelUpButton, canGrow);
        if (LevelUpDisableButton != null)
            LevelUpDisableButton.SetActive(!canGrow);
    }

    private void OnClickAutoSelect()
    {
        // Clears the whole pool first, so the automatic choice replaces the player's. It is then
        // offered stones alone, which keeps other equipment from being fed unasked.
        foreach (var slot in ExpendableSlotList)
            slot.ResetData();
        List<UIEquipmentExpExpendables> stones = [.. Shown.Where(static slot => slot.IsStone)];
        UIService.AutoMaterialSelect(equipToGrow!, ref stones, Gold);
        SetUI();
    }

    private void OnClickLevelUp()
    {
        // Counts are read afresh at the click, and an empty choice sends nothing.
        if (IngredientDict is not { Count: > 0 } ingredients || !UICharacterGrowth_EstimationBase.IsCanRequestPacket(cost))
            return;
        equipmentGrowth.CanInput(false);
        // Decided before the request, while the old level is there to compare: an estimate of 12
        // against level 10 shows this part, while exp gained within level 10 hides it.
        Utility.SetActive(levelDone, levelChanged > equipToGrow!.Level);
        NetworkTaskManager.Send(new EquipmentLevelUpNetworkTask { TargetServerId = equipToGrow.ServerId, Ingredients = ingredients });
    }
}

/// <summary>A stone or a piece that is fed to another.</summary>
public sealed class UIEquipmentExpExpendables : UIExpendables
{
    /// <summary>
    /// The piece being fed, kept to decide whether this material earns the bonus.
    /// </summary>
    private EquipmentObject? grown;

    public UIEquipmentGrowth_LevelUpEstimation? EquipmentGrowth_LevelUpEstimation { get; set; }

    private EquipmentObject? Piece => expendables as EquipmentObject;

    public bool IsStone => Piece?.Category == EquipmentCategory.Exp;

    /// <summary>
    /// The bonus needs stat data on the material, a table row for the fed piece, and the same
    /// category on both.
    /// </summary>
    private bool HasBonus => Piece is { EquipmentStatExcel.IsEmpty: false } piece && grown is { HasRow: true }
        && piece.EquipmentStatExcel.EquipmentCategory == grown.Category;

    public override long GetFeedExp() => base.GetFeedExp() + (HasBonus ? Piece!.EquipmentStatExcel.LevelUpFeedAddExp : 0);

    /// <summary>
    /// A slot without an owner yields null, which is not false, so it may add freely.
    /// </summary>
    protected override bool CanAddIngredient => EquipmentGrowth_LevelUpEstimation?.CanAddIngredient() != false;

    /// <summary>
    /// Apart from the base rule, input items are refused once the estimate has reached the highest
    /// level or the piece can't level up.
    /// </summary>
    protected override bool IsCanNotInput =>
        base.IsCanNotInput || IsInputItem && EquipmentGrowth_LevelUpEstimation is { AssetObjectToGrow: EquipmentObject piece } panel
        && (panel.EstimatedLevel >= piece.MaxLevel || !piece.CanLevelUp());

    public override void SetData(AssetObjectBase? asset, ParcelKeyPair parcel, AssetObjectBase? target)
    {
        // Set before the base call, so that HasBonus already knows the target if feed exp is asked
        // for during it.
        grown = target as EquipmentObject;
        base.SetData(asset, parcel, target);
        if (AddExpMark != null)
            AddExpMark.SetActive(HasBonus);
    }

    public override void OnClickAddIngredient()
    {
        if (CanAddIngredient)
            base.OnClickAddIngredient();
        else
            UIManager.Instance.OpenMessagePopup("EquipmentConsumeItemLimitCountOver");
    }
}
