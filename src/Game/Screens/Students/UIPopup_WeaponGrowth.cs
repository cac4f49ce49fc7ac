/*
 * Shows two ways to grow a weapon as tabs of one popup, with an ingredient slot type for the
 * levelling side. Initialized looks the weapon up and has to run before OnOpened, because opening
 * sets the tab and the tab handler fills the chosen panel from that weapon. The star panel checks
 * price and materials, sends its request on a click, and waits for the server's answer before it
 * plays the effect and fills itself again. Both answers also reach the popup, which then updates
 * its dots.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>Raises a student's own weapon, by levels and by stars.</summary>
public sealed class UIPopup_WeaponGrowth : UIBase
{
    public const int LEVEL_UP = 0, TRANSCENDENCE = 1;

    [Bind] public IntTabController tabController = null!;
    [Bind] public UIWeaponGrowth_LevelUp levelUpGrowth = null!;
    [Bind] public UIWeaponGrowth_Transcendence transcendenceGrowth = null!;
    [Bind(Optional = true)] public SceneObject? levelupDot, transcendenceDot;

    private WeaponObject? weaponObj;
    /// <summary>
    /// True makes the next opening start on the level tab; false keeps the tab that was last in
    /// use.
    /// </summary>
    private bool isRefreshTabSetting = true;

    protected override void OnCreate()
    {
        base.OnCreate();
        tabController.OnChanged += (on, key) =>
        {
            // The handler also runs for tabs being switched off, and can run before a weapon is
            // set. Both cases leave the panels as they are.
            if (!on || weaponObj == null)
                return;
            levelUpGrowth.SceneObject.SetActive(key == LEVEL_UP);
            transcendenceGrowth.SceneObject.SetActive(key == TRANSCENDENCE);
            if (key == LEVEL_UP)
                levelUpGrowth.SetData(weaponObj);
            else
                transcendenceGrowth.SetData(weaponObj);
            SetDots();
        };
        this.Hear<CharacterWeaponExpGrowthResponseMessage>(_ => SetDots());
        this.Hear<CharacterWeaponTranscendenceResponseMessage>(_ => SetDots());
    }

    private void SetDots()
    {
        // Needs both some material to feed in the inventory and a weapon that can take a level.
        if (levelupDot != null)
            levelupDot.SetActive(ZorvAccount.Instance.EquipmentInventory.HasAnyExpGrowth() && RedDotService.CanWeaponLevelup(weaponObj));
        if (transcendenceDot != null)
            transcendenceDot.SetActive(RedDotService.CanWeaponTranscendence(weaponObj));
    }

    /// <summary>
    /// The parameter hides the field of the same name, hence the "this". Find may give null for a
    /// character without a weapon, and the tab handler then fills nothing.
    /// </summary>
    public void Initialized(long characterServerId, bool isRefreshTabSetting) =>
        (weaponObj, this.isRefreshTabSetting) = (ZorvAccount.Instance.WeaponListInfo.Find(characterServerId), isRefreshTabSetting);

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        tabController.SetTab(isRefreshTabSetting ? LEVEL_UP : tabController.Current);
    }

    public override void Sample() => Initialized(SampleAccount.Fill().WeaponListInfo.All.First().BoundCharacterServerId, true);
}

/// <summary>One kind of weapon part.</summary>
public sealed class UIWeaponExpExpendables : UIExpendables
{
    private WeaponType weaponType;

    public UIWeaponGrowth_LevelUp? Growth_LevelUp { get; set; }

    /// <summary>
    /// Anything that isn't equipment counts as Unable, and its bonus is looked up under that
    /// category.
    /// </summary>
    private EquipmentCategory Category => expendables is EquipmentObject piece ? piece.Category : EquipmentCategory.Unable;

    /// <summary>
    /// The bonus is in ten-thousandths, and the fraction is cut off: 90 points at 12500 give 112.5,
    /// so 112.
    /// </summary>
    public override long GetFeedExp() => (long)(base.GetFeedExp() * WeaponDBService.GetWeaponExpBonus(weaponType, Category) * 0.0001);

    /// <summary>
    /// Beyond the base rule, an input item under a level-up panel is barred unless both the real
    /// weapon and the estimate can still gain a level. The estimate may reach the limit first, and
    /// a missing weapon or estimate bars input as well.
    /// </summary>
    protected override bool IsCanNotInput =>
        base.IsCanNotInput || IsInputItem && Growth_LevelUp is UIWeaponGrowth_LevelUp panel
        && !(panel.Weapon?.CanLevelUp() == true && panel.VirtualWeapon?.CanLevelUp() == true);

    public override void SetData(AssetObjectBase? asset, ParcelKeyPair parcel, AssetObjectBase? target)
    {
        base.SetData(asset, parcel, target);
        // The target's UniqueId is looked up as a character's id, since the weapon type stands in
        // the character table. Without a target or a row the type is None.
        weaponType = target != null && DataManager.Need<CharacterData>().TryGetCharacterData(target.UniqueId, out var row) ? row.WeaponType
            : WeaponType.None;
        // 10000 is the plain rate, so the mark appears just for parts that give this weapon type
        // more than their normal points.
        if (AddExpMark != null)
            AddExpMark.SetActive(WeaponDBService.GetWeaponExpBonus(weaponType, Category) > 10000);
    }

    public override void OnClickAddIngredient()
    {
        var (weapon, estimate) = (Growth_LevelUp?.Weapon, Growth_LevelUp?.VirtualWeapon);
        // The first reason that applies wins: fully grown, then the weapon's present limit, then
        // an estimate that the chosen materials have already filled. An empty message, also given
        // when there is no panel or weapon, lets the base class handle the click.
        var message = weapon == null || estimate == null ? "" : weapon.IsFullyGrown ? "CanNotLevelUpAtTheMoment"
            : !weapon.CanLevelUp() ? "CanNotLevelUpAtTheMomentByLimit" : !estimate.CanLevelUp() ? "ConsumeMaterialLimitCountOver" : "";
        if (message == "")
            base.OnClickAddIngredient();
        else
            UIManager.Instance.OpenMessagePopup(message);
    }
}

/// <summary>Gives the weapon its next star.</summary>
public sealed class UIWeaponGrowth_Transcendence : Behaviour
{
    [Bind] public UICharacterWeaponInfo info = null!;
    [Bind] public UIWeaponReinforcementOption reinforcementOptionInfo = null!;
    [Bind(Optional = true)] public Label? notEnoughLabel, costText, curMaxLevelLabel, nextMaxLevelLabel;
    [Bind] public ZorvButton transcendenceBtn = null!;
    [Bind(Optional = true)] public SceneObject? transcendenceDisableBtn;
    [Bind] public SkillLevelUpIngredient[] materialList = [];
    [Bind] public List<SceneObject> curStarPlaces = [], nextStarPlaces = [];
    [Bind(Optional = true)]
    public List<SceneObject> curStarGrade = [], nextStarGrade = [], hasNextDataDisplays = [],
        noHasNextDataEmptyDisplays = [];
    [Bind(Optional = true)] public ClipPlayer? effectAnim;
    [Bind(Optional = true)] public UICharacterWeaponInfo? effectWeaponInfo;

    /// <summary>What the new star brings.</summary>
    [Bind(Optional = true)] public UIWeaponReinforcementOption? effectReinforcementOptionInfo;
    [Bind(Optional = true)] public List<SceneObject> pointStarEffects = [];

    /// <summary>Seconds to read it.</summary>
    private const float Rest = 1.5f;

    private WeaponObject? weaponObj;

    protected override void OnCreate()
    {
        transcendenceBtn.onClick.Add(OnClickTranscendence);
        // The click merely sends the request; the effect starts here, once the server has answered
        // without an error.
        this.Hear<CharacterWeaponTranscendenceResponseMessage>(answer =>
        {
            if (answer.Error == WebAPIErrorCode.None)
                StartRoutine(CoPresent());
        });
    }

    public void SetData(WeaponObject weapon)
    {
        weaponObj = weapon;
        info.SetData(weapon);
        // Also ends the presentation, because CoPresent calls this method after the effect has
        // played.
        Utility.SetActive(effectAnim, false);
        var (row, grade, hasNext) = (weapon.CharacterWeaponExcel, weapon.StarGrade, weapon.CanTranscendence());
        ShowGrade(curMaxLevelLabel, curStarGrade, grade);
        // Without a next star, the right-hand side repeats the current grade instead of showing
        // one that doesn't exist.
        ShowGrade(nextMaxLevelLabel, nextStarGrade, hasNext ? grade + 1 : grade);
        ShowFirst(curStarPlaces, weapon.MaxStarGrade);
        ShowFirst(nextStarPlaces, weapon.MaxStarGrade);
        hasNextDataDisplays.ForEach(node => node.SetActive(hasNext));
        noHasNextDataEmptyDisplays.ForEach(node => node.SetActive(!hasNext));
        if (hasNext)
            reinforcementOptionInfo.SetData(weapon, grade + 1, false);
        // Stays Free unless a recipe and its price are found. The materials and cost are still
        // filled from it, which replaces those of the weapon shown before.
        var price = GrowthPrice.Free;
        // The order matters: the recipe is looked up just when there is a next star, and the price
        // just when there is a recipe. False also blanks the message and disables the button.
        var isKnown = hasNext && WeaponDBService.TryGetCurrentTranscendenceRecipe(weapon.DB, out var recipe)
            && GrowthPrice.TryGet(recipe.UniqueId, out price);
        var hasItems = SkillLevelUpIngredient.Fill(materialList, price.Items);
        if (costText != null)
            costText.Text = UIService.SetRequierCostApplyTextColor(price.Gold);
        if (notEnoughLabel != null)
            notEnoughLabel.Text = isKnown ? UIService.GetNotEnoughMessage(price.HasGold, hasItems) : "";
        // A weapon that can't rise keeps nothing of the last one's button.
        var canGrow = isKnown && price.HasGold && hasItems;
        Utility.SetActive(transcendenceBtn, canGrow);
        if (transcendenceDisableBtn != null)
            transcendenceDisableBtn.SetActive(!canGrow);

        // The grade is clamped to the table before it becomes an index. With three levels listed,
        // grade 5 reads index 2 and grade 0 reads index 0; the stars still use the unclamped
        // grade.
        void ShowGrade(Label? label, List<SceneObject> stars, int at)
        {
            if (label != null && row.MaxLevelLength > 0)
                label.Text = UIService.GetParcelLevelText(row.MaxLevel(Math.Clamp(at, 1, row.MaxLevelLength) - 1));
            ShowFirst(stars, at);
        }

        // Lights the first nodes up to the count and darkens the rest, so a count of 0 darkens
        // them all.
        static void ShowFirst(List<SceneObject> stars, int count)
        {
            for (var i = 0; i < stars.Count; i++)
                stars[i].SetActive(i < count);
        }
    }

    /// <summary>
    /// A weapon must have been set, as SetData does, before the button can be used.
    /// </summary>
    private void OnClickTranscendence() =>
        NetworkTaskManager.Send(new CharacterWeaponTranscendenceNetworkTask { TargetCharacterId = weaponObj!.BoundCharacterServerId });

    /// <summary>
    /// Fetches the weapon from the account again instead of relying on the field, and ends at once
    /// if it is gone.
    /// </summary>
    internal IEnumerator CoPresent()
    {
        var owner = weaponObj!.BoundCharacterServerId;
        if (ZorvAccount.Instance.WeaponListInfo.Find(owner) is not WeaponObject weapon)
            yield break;
        info.SetData(weapon);
        // Input is held through the animation and the rest after it, and released before the
        // panels are refilled. Without a clip the hold ends at once.
        using (InputProtecter.Hold(InputLayer.Animation))
            if (effectAnim is { Clip: AnimationClip clip })
            {
                effectAnim.SceneObject.SetActive(true);
                if (effectWeaponInfo != null)
                    effectWeaponInfo.SetData(weapon);
                if (effectReinforcementOptionInfo != null)
                    effectReinforcementOptionInfo.SetData(weapon, weapon.StarGrade, false);
                // One effect per star, counted from 0: a weapon that has just reached grade 3
                // switches on index 2 and the others off.
                for (var i = 0; i < pointStarEffects.Count; i++)
                    pointStarEffects[i].SetActive(i == weapon.StarGrade - 1);
                yield return Utility.Play(effectAnim, clip.Name, false, null);
                yield return new WaitSeconds(Rest);
            }
        // The character's battle setting is refreshed before the open detail screen reads her
        // again, so that the screen can show the effect of the new star.
        ZorvAccount.Instance.CharacterInventory.Find(owner)?.RefreshBattleSetting();
        SetData(weapon);
        if (UIManager.Instance.Get<UICharacterDetail>() is { SceneObject.ActiveSelf: true } detail)
            detail.SetData();
    }
}
