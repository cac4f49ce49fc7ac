/*
 * Raises a worn piece, or a student's keepsake, to its next tier. In both panels SetData looks up
 * the next tier and its recipe, fills the preview and price, and enables the button when the
 * upgrade can be paid; the keepsake also needs enough favor. A click locks input on the parent
 * UIEquipmentGrowth and sends the request, and success runs the parent's CoPresent, which releases
 * the lock and refills the screen. Failure takes different paths: the equipment panel reloads the
 * equipment list first, while the keepsake panel relies on the callback of its task.
 */
namespace Zorv.Screens;

/// <summary>Turns a piece at its highest level into the next tier's.</summary>
public sealed class UIEquipmentGrowth_Transcendence : Behaviour
{
    [Bind] public UIEquipmentInfo LeftEquipmentInfo = null!, RightEquipmentInfo = null!;
    [Bind] public UIEquipmentTranscendenceInfo HighestLevels = null!;
    [Bind(Optional = true)] public Label? NotEnoughLabel, EffectCurTier, EffectNextTier;
    [Bind] public Label CostText = null!;
    [Bind] public ZorvButton UpGradeButton = null!;
    [Bind(Optional = true)] public SceneObject? UpGradeButtonDisable, MaxNotice;
    [Bind] public SkillLevelUpIngredient[] Slots = [];
    [Bind(Optional = true)] public List<SceneObject> MaxTierUpDisableDisplay = [];
    [Bind(Optional = true)] public Picture? EffectTexture;
    [Bind(Optional = true)] public ClipPlayer? UpGradeEffect;

    private UIEquipmentGrowth equipmentGrowth = null!;
    private EquipmentObject? equipmentToGrow;
    private int slotIndex;

    private static ZorvAccount Account => ZorvAccount.Instance;

    protected override void OnCreate()
    {
        equipmentGrowth = GetComponentInParent<UIEquipmentGrowth>()!;
        UpGradeButton.onClick.Add(OnClickTranscendence);
        this.Hear<EquipmentItemTierResponseMessage>(answer =>
        {
            if (answer.Error == WebAPIErrorCode.None)
            {
                // CoPresent gives the input back itself, so this branch must not fall through to
                // the reload below.
                StartRoutine(equipmentGrowth.CoPresent(UpGradeEffect, slotIndex));
                return;
            }
            // The server knows another piece than this screen.
            NetworkTaskManager.Send(new EquipmentListNetworkTask(), _ =>
            {
                // The panel may be gone by the time the list arrives, and then there is nothing
                // left to refresh.
                if (this == null)
                    return;
                equipmentGrowth.CanInput(true);
                // Runs after the list has come, so the tabs and panels are filled from the renewed
                // inventory.
                equipmentGrowth.Renew(slotIndex);
            });
        });
    }

    public void SetData(long serverId, int index)
    {
        // Looked up by id rather than handed over, so each filling takes the inventory's present
        // object.
        equipmentToGrow = Account.EquipmentInventory.Find(serverId);
        slotIndex = index;
        Utility.SetActive(UpGradeEffect, false);
        if (equipmentToGrow is not { HasRow: true } piece)
            return;
        LeftEquipmentInfo.SetData(piece);
        // At the last tier the lookup fails; next is then not to be used, which is why the preview
        // below sits behind hasNext.
        var hasNext = DataManager.Need<EquipmentItemData>().TryGetEquipmentData(piece.EquipmentExcel.NextTierEquipment, out var next);
        MaxTierUpDisableDisplay.ForEach(node => node.SetActive(hasNext));
        if (MaxNotice != null)
            MaxNotice.SetActive(!hasNext);
        if (hasNext)
        {
            RightEquipmentInfo.SetData(next);
            HighestLevels.SetData(piece);
            UIService.SetEquipmentParcelTexture(EffectTexture, next.Icon);
            if (EffectCurTier != null)
                EffectCurTier.Text = UIService.GetParcelTierText(piece.Tier);
            if (EffectNextTier != null)
                EffectNextTier.Text = UIService.GetParcelTierText(next.TierInit);
        }
        // The starting value matters at the last tier: hasNext is false, TryGet is skipped, and
        // the slots and cost text are filled from Free.
        var price = GrowthPrice.Free;
        var isKnown = hasNext && GrowthPrice.TryGet(piece.EquipmentExcel.RecipeId, out price);
        var hasItems = SkillLevelUpIngredient.Fill(Slots, price.Items);
        CostText.Text = UIService.SetRequierCostApplyTextColor(price.Gold);
        if (NotEnoughLabel != null)
            NotEnoughLabel.Text = isKnown ? UIService.GetNotEnoughMessage(price.HasGold, hasItems) : "";
        // A known recipe is not enough: the account must also be able to consume all that it asks
        // for.
        var canGrow = isKnown && Account.CanConsumeItem(piece.EquipmentExcel.RecipeId);
        Utility.SetActive(UpGradeButton, canGrow);
        if (UpGradeButtonDisable != null)
            UpGradeButtonDisable.SetActive(!canGrow);
    }

    private void OnClickTranscendence()
    {
        equipmentGrowth.CanInput(false);
        NetworkTaskManager.Send(new EquipmentItemTierNetworkTask { TargetEquipmentId = equipmentToGrow!.ServerId });
    }
}

/// <summary>How far a piece can rise now, and in its next tier.</summary>
public sealed class UIEquipmentTranscendenceInfo : Behaviour
{
    [Bind(Optional = true)] public Label? OriginalLevelStatValue, EstimatedLevelStatValue;
    [Bind(Optional = true)] public SceneObject[] OriginalStar = [], EstimatedStar = [];

    public void SetData(AssetObjectBase assetToGrow)
    {
        if (assetToGrow is EquipmentObject { HasRow: true } piece)
        {
            // The next tier's highest level, shown beside the present one. With 10 now and 20 next
            // both labels appear; with equal values the second is hidden.
            DataManager.Need<EquipmentItemData>().TryGetMaxLevel(piece.EquipmentExcel.NextTierEquipment, out var next);
            Utility.SetText(OriginalLevelStatValue, $"{piece.EquipmentExcel.MaxLevel}");
            Utility.SetText(EstimatedLevelStatValue, $"{next}");
            Utility.SetActive(EstimatedLevelStatValue, next != piece.EquipmentExcel.MaxLevel);
        }
        SetStarGrede(assetToGrow);
    }

    /// <summary>At the highest grade there is nothing to compare it with.</summary>
    public void SetStarGrede(AssetObjectBase assetToGrow)
    {
        // Example: at grade 2 of 5, the first row lights 2 stars and the second 3, since i <=
        // grade counts one more. At grade 5 of 5 the first row is fully lit and the second dark.
        var (grade, isMax) = (assetToGrow.StarGrade, assetToGrow.StarGrade >= assetToGrow.MaxStarGrade);
        for (var i = 0; i < OriginalStar.Length; i++)
            OriginalStar[i].SetActive(isMax || i < grade);
        for (var i = 0; i < EstimatedStar.Length; i++)
            EstimatedStar[i].SetActive(!isMax && i <= grade);
    }
}

/// <summary>Raises a student's keepsake by a tier.</summary>
public sealed class UIGearGrowth_Transcendence : Behaviour
{
    [Bind] public UIGearInfo gearInfo = null!;

    /// <summary>All that the next tier brings.</summary>
    [Bind] public UIGearOption[] options = [];
    [Bind] public Label costLebel = null!;
    [Bind] public SkillLevelUpIngredient[] slots = [];
    [Bind(Optional = true)] public SceneObject? upGradeLockButtonDisable, upGradeButtonDisable;
    [Bind] public ZorvButton upGradeButton = null!;
    [Bind(Optional = true)] public Label? openFavorRankLabel, notEnoughLabel;
    [Bind(Optional = true)] public ClipPlayer? effect;
    [Bind(Optional = true)] public List<SceneObject> ifMaxTierDisableObjs = [], ifMaxTierEnableObjs = [];

    private UIEquipmentGrowth equipmentGrowth = null!;
    /// <summary>
    /// Set by SetData; the click and the answer both rely on it being there.
    /// </summary>
    private GearObject? gear;

    private static ZorvAccount Account => ZorvAccount.Instance;

    protected override void OnCreate()
    {
        equipmentGrowth = GetComponentInParent<UIEquipmentGrowth>()!;
        upGradeButton.onClick.Add(OnClickTierUp);
        this.Hear<CharacterGearTierUpResponseMessage>(_ =>
        {
            // The student's battle values are refreshed before the effect starts, so they are
            // ready when CoPresent ends in Renew. A student who is not found is skipped.
            Account.CharacterInventory.Find(gear!.BoundCharacterServerId)?.RefreshBattleSetting();
            StartRoutine(equipmentGrowth.CoPresent(effect, UIEquipmentGrowth.gearSlotIndex));
        });
    }

    public void SetData(GearObject obj)
    {
        gear = obj;
        gearInfo.SetData(obj);
        Utility.SetActive(effect, false);
        var gears = DataManager.Need<GearData>();
        var hasNext = gears.TryGetGearExcel(obj.CharacterGearExcel.NextTierEquipment, out var next);
        // The student's known gear options are narrowed to those of the next tier's id; without a
        // next tier the list is empty and the option rows are hidden.
        var changes = hasNext && gears.TryGetGearOptionDatasByCharacterId(next.CharacterId, out var known)
            ? known!.FindAll(entry => entry.Id == next.Id) : [];
        ifMaxTierDisableObjs.ForEach(node => node.SetActive(hasNext));
        ifMaxTierEnableObjs.ForEach(node => node.SetActive(!hasNext));
        for (var i = 0; i < options.Length; i++)
        {
            options[i].SceneObject.SetActive(i < changes.Count);
            if (i < changes.Count)
                options[i].SetData(changes[i]);
        }
        // As Free is assigned first, the price stays readable when the last tier skips the recipe
        // lookup.
        var price = GrowthPrice.Free;
        var isKnown = hasNext && GrowthPrice.TryGet(obj.CharacterGearExcel.RecipeId, out price);
        var hasItems = SkillLevelUpIngredient.Fill(slots, price.Items);
        // A student who isn't found gives a null rank, and comparing null is false, so the upgrade
        // stays closed.
        var isFond = hasNext && Account.CharacterInventory.Find(obj.BoundCharacterServerId)?.FavorRank >= next.OpenFavorLevel;
        costLebel.Text = UIService.SetRequierCostApplyTextColor(price.Gold);
        // Names the rank still missing: with rank 12 and 15 required, the text holds 15; from rank
        // 15 on it is empty.
        if (openFavorRankLabel != null)
            openFavorRankLabel.Text = hasNext && !isFond
                ? string.Format(GameSetting.LanguageCultureInfo, DataManager.Need<LocalizeData>().GetText("Required_FavorRank_Text"),
                    next.OpenFavorLevel) : "";
        // Stays silent while favor is too low, because the rank label already tells the reason.
        if (notEnoughLabel != null)
            notEnoughLabel.Text = isKnown && isFond ? UIService.GetNotEnoughMessage(price.HasGold, hasItems) : "";
        var canGrow = isKnown && isFond && Account.CanConsumeItem(obj.CharacterGearExcel.RecipeId);
        Utility.SetActive(upGradeButton, canGrow);
        if (upGradeButtonDisable != null)
            upGradeButtonDisable.SetActive(!canGrow);
        // Marks the favor lock in particular. Too low a rank shows it along with the general
        // disabled mark; missing gold or items show the general one alone.
        if (upGradeLockButtonDisable != null)
            upGradeLockButtonDisable.SetActive(hasNext && !isFond);
    }

    /// <summary>The task tells only of success, but always that it has ended.</summary>
    private void OnClickTierUp()
    {
        // Locked before sending, so a second click can't repeat the request while the first is
        // under way.
        equipmentGrowth.CanInput(false);
        NetworkTaskManager.Send(new CharacterGearTierUpNetworkTask { TargetId = gear!.ServerId }, task =>
        {
            // An answered task leaves the lock to CoPresent, which holds it until the effect is
            // over; an unanswered one has no presentation, so the input is given back here.
            if (this != null && !task.IsAnswered)
                equipmentGrowth.CanInput(true);
        });
    }
}
