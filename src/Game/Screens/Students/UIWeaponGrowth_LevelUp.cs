/*
 * Spends spare equipment to raise the experience of a character's weapon, showing the outcome
 * before it is bought. SetData opens a weapon: it fills a grid of material cells, then Estimate
 * turns the chosen counts into a level, a price and button states. Estimate runs again on each
 * ClickExpendablesMessage and after automatic selection, and rewrites consumeTable, which the
 * level-up button sends to the server. A response without an error starts CoPresent, which plays
 * the effect and calls SetData with the weapon found in the account, so the screen begins afresh.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>Feeds the weapon with parts. Those of its own kind give more.</summary>
public sealed class UIWeaponGrowth_LevelUp : Behaviour
{
    [Bind] public UICharacterWeaponInfo info = null!, virtualWeaponInfo = null!;
    [Bind] public ZorvButton autoSelectItemBtn = null!, levelUpBtn = null!;
    [Bind(Optional = true)] public SceneObject? autoSelectItemDisableBtn, levelUpDisableButton;
    [Bind(Optional = true)] public Label? emptyMaterialMessage, notEnoughLabel;
    [Bind] public Grid grid = null!;
    [Bind] public ScrollView scrollView = null!;
    [Bind] public UIWeaponExpExpendables expendablePrefab = null!;
    [Bind] public Label costText = null!;

    /// <summary>What the purse keeps, or why nothing can be chosen.</summary>
    [Bind] public Label purseText = null!;
    [Bind(Optional = true)] public ClipPlayer? effectAnim;
    [Bind(Optional = true)] public List<SceneObject> effectLevelupIcon = [];

    /// <summary>
    /// Equipment id to the count chosen. Estimate rebuilds it from the cells, so a change made here
    /// by hand lasts until the next estimate.
    /// </summary>
    private readonly Dictionary<long, long> consumeTable = [];
    private readonly List<UIWeaponExpExpendables> cells = [];
    /// <summary>
    /// Set when the request is sent and read by CoPresent when the answer comes, to decide whether
    /// the level-up icons show.
    /// </summary>
    private bool isLevelUp;

    /// <summary>The text that stands while nothing is chosen.</summary>
    private string unchosen = "";

    public WeaponObject? Weapon { get; private set; }

    /// <summary>A copy that carries the estimate.</summary>
    public WeaponObject? VirtualWeapon { get; private set; }

    private static ZorvAccount Account => ZorvAccount.Instance;

    private static long Gold => Account.GetCurrentCurrency(CurrencyTypes.Gold);

    protected override void OnCreate()
    {
        autoSelectItemBtn.onClick.Add(OnClickAutoSelectItem);
        levelUpBtn.onClick.Add(OnClickLevelUp);
        this.Hear<ClickExpendablesMessage>(_ => Estimate());
        this.Hear<CharacterWeaponExpGrowthResponseMessage>(answer =>
        {
            // On an error nothing plays or reloads here, so the current choice stays on screen.
            if (answer.Error == WebAPIErrorCode.None)
                StartRoutine(CoPresent());
        });
    }

    /// <summary>
    /// FillCells must run before Estimate, which reads the cells' counts and the unchosen text that
    /// FillCells sets.
    /// </summary>
    public void SetData(WeaponObject weapon)
    {
        Weapon = weapon;
        info.SetData(weapon);
        VirtualWeapon = Copy(weapon);
        Utility.SetActive(effectAnim, false);
        FillCells(weapon);
        Estimate();
    }

    /// <summary>
    /// Estimate writes Level and Exp into this copy. Without it the preview would overwrite the
    /// account's own record, and the next estimate would start from a raised weapon.
    /// </summary>
    private static WeaponObject Copy(WeaponObject weapon) =>
        new(new WeaponDB
        {
            UniqueId = weapon.UniqueId,
            Level = weapon.Level,
            Exp = weapon.Exp,
            StarGrade = weapon.StarGrade,
            BoundCharacterServerId = weapon.BoundCharacterServerId
        });

    private void FillCells(WeaponObject weapon)
    {
        expendablePrefab.SceneObject.SetActive(false);
        // The weapon shares its unique id with its character, so that id finds the owner's weapon
        // type. An unknown id falls back to None for the sorting below.
        var type = DataManager.Need<CharacterData>().TryGetCharacterData(weapon.UniqueId, out var owner) ? owner.WeaponType
            : WeaponType.None;
        // One cell a kind, however many stacks there are.
        var materials = Account.EquipmentInventory.GetEquipmentsInStorage()
            .Where(static piece => piece.StackCount > 0 && WeaponDBService.IsUsableItemForWeaponExpGrowth(piece.UniqueId))
            .DistinctBy(static piece => piece.UniqueId).ToList();
        EquipmentSortingService.SortWeaponExpItem(DataManager.Need<WeaponData>().GetBonusCategoryWeaponType(type), ref materials);
        // Cells are reused and never removed: 12 cells with 9 materials leave the last three
        // hidden. Hidden cells keep their former data, so readers must filter by ActiveSelf.
        while (cells.Count < materials.Count)
            cells.Add(Utility.InstanceWithTemplate(expendablePrefab, grid.Transform));
        for (var i = 0; i < cells.Count; i++)
        {
            cells[i].SceneObject.SetActive(i < materials.Count);
            cells[i].Growth_LevelUp = this;
            if (i < materials.Count)
                cells[i].SetData(materials[i], new(ParcelType.Equipment, materials[i].UniqueId), weapon);
        }
        grid.Reposition();
        scrollView.ResetPosition();
        Utility.SetActive(emptyMaterialMessage, materials.Count == 0);
        // Automatic selection needs a weapon that can level and gold for the cell with the least
        // experience. With no cell shown, MinBy gives null, the pattern fails and the button is
        // off.
        var canSelect = weapon.CanLevelUp() && Shown.MinBy(static cell => cell.GetFeedExp()) is UIWeaponExpExpendables least
            && Gold >= WeaponDBService.LevelUpCurrencyRequired(least.GetFeedExp());
        Utility.SetActive(autoSelectItemBtn, canSelect);
        if (autoSelectItemDisableBtn != null)
            autoSelectItemDisableBtn.SetActive(!canSelect);
        unchosen = UIService.GetUnchosenMessage(canSelect, materials.Count > 0, materials.Count > 0);
    }

    /// <summary>
    /// Evaluated anew at each enumeration, so it follows the cells' present visibility.
    /// </summary>
    private IEnumerable<UIWeaponExpExpendables> Shown => cells.Where(static cell => cell.SceneObject.ActiveSelf);

    private void Estimate()
    {
        // A click message may arrive before SetData has given a weapon; there is nothing to
        // estimate then.
        if (Weapon is not WeaponObject weapon || VirtualWeapon is not WeaponObject estimate)
            return;
        consumeTable.Clear();
        foreach (var cell in cells)
            if (cell.SceneObject.ActiveSelf && cell.InputCount > 0)
                consumeTable[cell.Parcel.Id] = cell.InputCount;
        // Computed from the real weapon's record rather than the copy, so repeated estimates do
        // not add up.
        var fed = WeaponDBService.GetTotalExpFromConsumedEquipments(weapon.DB, consumeTable);
        WeaponDBService.GetLevelAndExpAfterFeed(weapon.DB, fed, out var level, out var exp, out var over);
        estimate.Level = level;
        estimate.Exp = exp;
        virtualWeaponInfo.SetData(estimate);
        virtualWeaponInfo.CompareStatValue(weapon);
        info.CompareGageValue(level);
        // Experience beyond what the weapon can take is not charged: 500 fed with 120 over is
        // priced as 380.
        var cost = WeaponDBService.LevelUpCurrencyRequired(fed - over);
        var isEnough = Gold >= cost;
        costText.Text = UIService.SetRequierCostApplyTextColor(cost);
        if (notEnoughLabel != null)
            notEnoughLabel.Text = weapon.CanLevelUp() ? UIService.GetNotEnoughMessage(isEnough) : "";
        purseText.Text = weapon.CanLevelUp() ? UIService.GetPurseMessage(consumeTable.Count > 0, cost, unchosen) : "";
        // Needs a choice, enough gold and room to grow. The disabled twin gets the opposite state,
        // so the two buttons are not shown together.
        var canGrow = consumeTable.Count > 0 && isEnough && weapon.CanLevelUp();
        Utility.SetActive(levelUpBtn, canGrow);
        if (levelUpDisableButton != null)
            levelUpDisableButton.SetActive(!canGrow);
    }

    private void OnClickAutoSelectItem()
    {
        // Earlier picks are reset in every cell, hidden ones included, before the automatic choice
        // is made.
        foreach (var cell in cells)
            cell.ResetData();
        List<UIWeaponExpExpendables> sorted = [.. Shown];
        UIService.AutoMaterialSelect(Weapon!, ref sorted, Gold);
        Estimate();
    }

    private void OnClickLevelUp()
    {
        // The answer raises the record itself.
        isLevelUp = VirtualWeapon!.Level > Weapon!.Level;
        // The request takes its own copy of the table, since a later Estimate clears the shared
        // one.
        NetworkTaskManager.Send(new CharacterWeaponExpGrowthNetworkTask
        {
            TargetCharacterId = Weapon.BoundCharacterServerId,
            ConsumeIdAndCounts = new(consumeTable),
        });
    }

    private IEnumerator CoPresent()
    {
        var owner = Weapon!.BoundCharacterServerId;
        // The hold lasts across the yield, so input stays blocked until the animation is over.
        // Without a clip the routine goes straight on to the refresh.
        using (InputProtecter.Hold(InputLayer.Animation))
            if (effectAnim is { Clip: AnimationClip clip })
            {
                effectAnim.SceneObject.SetActive(true);
                effectLevelupIcon.ForEach(icon => icon.SetActive(isLevelUp));
                yield return Utility.Play(effectAnim, clip.Name, false, null);
            }
        Account.CharacterInventory.Find(owner)?.RefreshBattleSetting();
        // Looked up again by owner, so the cells, the copy and the estimate are rebuilt from the
        // account's current weapon.
        if (Account.WeaponListInfo.Find(owner) is WeaponObject weapon)
            SetData(weapon);
        // The character screen shows figures of its own, so it is refilled too if it is open.
        if (UIManager.Instance.Get<UICharacterDetail>() is { SceneObject.ActiveSelf: true } detail)
            detail.SetData();
    }
}
