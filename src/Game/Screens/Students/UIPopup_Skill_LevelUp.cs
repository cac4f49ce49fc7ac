/*
 * Raises a student's skills level by level and plays the effect when it succeeds. Initialized
 * finds the student and fills the tabs, and OnOpened selects one, which leads through OnChanged
 * and SetData to SetUI, where level, price and button state are worked out. The click sends the
 * slot and target level that SetUI has stored. The response starts CoPlayLevelUpEffect, which
 * hands the same stored values to one of two effect controllers, waits for it and then reads
 * everything afresh.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>Raises one of a student's skills by a level.</summary>
public sealed class UIPopup_Skill_LevelUp : UIBase
{
    /// <summary>
    /// The index ties things together: tab key, entry in SkillInfos and dot all use the position of
    /// the slot in this array.
    /// </summary>
    private static readonly SkillSlot[] skillSlots = [SkillSlot.ExSkill01, SkillSlot.PublicSkill01, SkillSlot.Passive01,
        SkillSlot.ExtraPassive01];

    [Bind] public List<UISkillInfo> SkillInfos = [];
    [Bind(Optional = true)] public List<SceneObject> Dots = [];
    [Bind] public UISkillInfo currentSkillInfo = null!, nextSkillInfo = null!;
    [Bind] public IntTabController SkillTab = null!;
    [Bind] public Label levelUpCostLabel = null!;
    [Bind(Optional = true)] public Label? notEnoughLabel;
    [Bind] public ZorvButton levelUpButton = null!;
    [Bind(Optional = true)] public SceneObject? DisablelevelUpObj;
    [Bind(Optional = true)] public SceneObject[] maxLevelOn = [], maxLevelOff = [];
    [Bind] public SkillLevelUpIngredient[] items = [];
    [Bind] public SkillLevelUpEffectController normalEffectController = null!, exEffectController = null!;

    private CharacterObject? characterObject;
    private SkillSlot skillSlot = SkillSlot.ExSkill01;
    private string skillAction = "";
    /// <summary>
    /// The level the skill would rise to, one above the current. The request and the effect both
    /// use it, so it has to stay unchanged until the effect has played.
    /// </summary>
    private int targetLevel;
    /// <summary>
    /// The items of the price on show, kept so that the effect can show what was spent.
    /// </summary>
    private IReadOnlyList<ParcelInfo> ingredients = [];
    private bool isRefreshTabSetting = true;

    protected override void OnCreate()
    {
        base.OnCreate();
        levelUpButton.onClick.Add(OnClickLevelUp);
        SkillTab.OnChanged += (on, key) =>
        {
            // Tabs that are switched off are ignored, and so are keys beyond the skill panels.
            if (on && key < SkillInfos.Count)
                SetData(skillSlots[key]);
        };
        this.Hear<CharacterSkillLevelUpdateResponseMessage>(answer =>
        {
            // An error or a missing response plays nothing, and the popup stays as it is.
            if (answer.Error == WebAPIErrorCode.None && answer.Response != null)
                StartRoutine(CoPlayLevelUpEffect());
        });
    }

    /// <summary>The group that a student's list names for the kind; weapon and keepsake count.</summary>
    private static string GroupOf(CharacterObject character, SkillSlot slot)
    {
        var list = character.CharacterSkillListExcel;
        var groups = list.IsEmpty ? [] : slot switch
        {
            SkillSlot.ExSkill01 => list.GetExSkillGroupIdArray(),
            SkillSlot.PublicSkill01 => list.GetPublicSkillGroupIdArray(),
            SkillSlot.Passive01 => list.GetPassiveSkillGroupIdArray(),
            _ => list.GetExtraPassiveSkillGroupIdArray(),
        };
        // The last group that isn't empty wins: a list of A and B gives B, and a list of A and an
        // empty group gives A. An empty string tells the callers that the student has no such
        // skill.
        return Array.FindLast(groups, static group => !UISkillInfo.IsEmptyGroup(group)) ?? "";
    }

    /// <summary>
    /// Fills the tabs, skill panels and dots but not the lower part with level and price, which
    /// SetUI does. It has to run before the popup opens, because OnOpened selects no tab without a
    /// student.
    /// </summary>
    public void Initialized(long uniqueId, bool isRefreshTabSetting)
    {
        this.isRefreshTabSetting = isRefreshTabSetting;
        characterObject = ZorvAccount.Instance.CharacterInventory.FindObjectsSameUniqueId(uniqueId)?[0];
        if (characterObject is not CharacterObject character)
            return;
        var means = new GrowthMeans();
        for (var i = 0; i < SkillInfos.Count; i++)
        {
            var group = i < skillSlots.Length ? GroupOf(character, skillSlots[i]) : "";
            // The panel is filled only when there is a group, and its own answer then decides
            // whether the tab is shown.
            var isKnown = group != "" && SkillInfos[i].SetData(skillSlots[i], character.ServerId, group, -1, true);
            SkillTab.Tabs[i].SceneObject.SetActive(isKnown);
            // There may be fewer dots than skills, so the index is checked here.
            if (i < Dots.Count)
                Dots[i].SetActive(isKnown && RedDotService.CanSkillLevelUp(character, skillSlots[i], means));
        }
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        UIManager.Instance.RecordLogEnterUI(Name);
        // When no refresh was asked for, the current tab is selected again instead of the first
        // skill that can be raised.
        if (characterObject != null)
            SkillTab.SetTab(isRefreshTabSetting ? FirstToLearn(characterObject) : SkillTab.Current);
    }

    /// <summary>The student's first skill when there is none that can be paid for.</summary>
    private static int FirstToLearn(CharacterObject character)
    {
        var means = new GrowthMeans();
        // FindIndex gives -1 when no skill qualifies, and Max turns that into 0, the first tab.
        return Math.Max(0, Array.FindIndex(skillSlots, slot => GroupOf(character, slot) != ""
            && RedDotService.CanSkillLevelUp(character, slot, means)));
    }

    public void SetData(SkillSlot slot)
    {
        skillSlot = slot;
        SetUI();
    }

    private void SetUI()
    {
        if (characterObject is not CharacterObject character)
            return;
        skillAction = GroupOf(character, skillSlot);
        // A skill at level 3 has the target 4.
        targetLevel = CharacterDBService.GetSkillLevel(character.DB, skillSlot) + 1;
        currentSkillInfo.SetData(skillSlot, character.ServerId, skillAction, -1, false);
        var isMax = currentSkillInfo.IsMaxLevel;
        foreach (var look in maxLevelOn)
            look.SetActive(isMax);
        foreach (var look in maxLevelOff)
            look.SetActive(!isMax);
        // A skill without a price keeps nothing of the last one's.
        var canPay = false;
        ingredients = [];
        levelUpCostLabel.Text = "0";
        var message = "";
        if (!isMax)
        {
            // At the maximum there is no next level, so the panel for it is filled in this branch
            // alone.
            nextSkillInfo.SetData(skillSlot, character.ServerId, skillAction, targetLevel, false);
            // The price of a step is in the row of the level it starts from: going from 3 to 4
            // reads row 3.
            var row = DataManager.Need<SkillData>().GetData(skillAction, targetLevel - 1);
            if (!row.IsEmpty && GrowthPrice.TryGet(row.RequireLevelUpMaterial, out var price))
            {
                ingredients = price.Items;
                levelUpCostLabel.Text = UIService.SetRequierCostApplyTextColor(price.Gold);
                // The whole price is checked at once, gold and items together. A row without a
                // price leaves canPay false, so the button stays off.
                canPay = ZorvAccount.Instance.CanConsumeItem(row.RequireLevelUpMaterial);
                message = UIService.GetNotEnoughMessage(price.HasGold, canPay || !price.HasGold);
            }
        }
        // Called with an empty list too, so that a skill at its maximum or without a price doesn't
        // keep the items of the one shown before.
        SkillLevelUpIngredient.Fill(items, ingredients);
        // False for a skill that isn't open yet as well as for one at its maximum. The level
        // check, the button and the message below depend on it.
        var isOpen = currentSkillInfo.isOpenSkill && !isMax;
        // Some levels of a skill wait for the student's own.
        var isGrown = isOpen && CharacterDBService.CanLevelUpSkill(character.DB, skillSlot, targetLevel);
        // This replaces the message about the price: while the student's level is too low, paying
        // wouldn't help.
        if (isOpen && !isGrown)
            message = string.Format(GameSetting.LanguageCultureInfo, DataManager.Need<LocalizeData>().GetText("UI_Skill_RequireLevel"),
                CharacterDBService.GetSkillRequireCharacterLevel(character.DB, skillSlot, targetLevel));
        Utility.SetActive(levelUpButton, canPay && isGrown);
        // The disabled look takes the button's place while something is missing. At the maximum
        // neither of them is shown.
        if (DisablelevelUpObj != null)
            DisablelevelUpObj.SetActive(!(canPay && isGrown) && !isMax);
        if (notEnoughLabel == null)
            return;
        notEnoughLabel.Text = message;
        // The label needs both a text and a skill that can still rise; a closed or finished skill
        // shows no reason.
        notEnoughLabel.SceneObject.SetActive(message != "" && isOpen);
    }

    private void OnClickLevelUp()
    {
        if (characterObject is not CharacterObject character)
            return;
        NetworkTaskManager.Send(new CharacterSkillLevelUpNetworkTask
        {
            Req = new() { TargetCharacterDBId = character.ServerId, SkillSlot = skillSlot, Level = targetLevel },
        });
    }

    /// <summary>
    /// Relies on Initialized having found a student. The steps are ordered so that the effect gets
    /// the old target level and ingredients before SetUI replaces them.
    /// </summary>
    internal IEnumerator CoPlayLevelUpEffect()
    {
        var character = characterObject!;
        // The EX skill has an effect of its own, and the other slots share the normal one.
        var effect = skillSlot == SkillSlot.ExSkill01 ? exEffectController : normalEffectController;
        effect.Initialize(skillSlot, skillAction, targetLevel, ingredients);
        effect.LoadSpineCharacter(character.UniqueId);
        yield return effect.CoPlay();
        // Finds the student again and refreshes panels and dots, as the spent items may leave
        // other skills without means. SetUI then follows for the same slot, because Initialized
        // doesn't touch the level and price on show.
        Initialized(character.UniqueId, true);
        SetUI();
        if (UIManager.Instance.Get<UICharacterDetail>() is { SceneObject.ActiveSelf: true } detail)
            detail.SetData();
    }

    public override void OnAndroidBackButton()
    {
        // The back button does nothing while either effect plays, so the popup can't be left in
        // the middle of it.
        if (!normalEffectController.isPlayAnimation && !exEffectController.isPlayAnimation)
            base.OnAndroidBackButton();
    }

    public override void Sample() => Initialized(SampleAccount.Fill().CharacterInventory.All.First().UniqueId, true);
}

/// <summary>A skill has risen: the old level, the new one, and the student is glad.</summary>
public sealed class SkillLevelUpEffectController : Behaviour
{
    [Bind] public Label lastLevelLabel = null!, currentLevelLabel = null!;
    [Bind(Optional = true)] public Label? skillNameLabel;
    [Bind] public Picture[] icons = [];
    [Bind(Optional = true)] public Sprite[] iconBGs = [];
    [Bind(Optional = true)] public Sprite[] itemSlots = [];
    [Bind(Optional = true)] public SceneObject[] slotLights = [];
    [Bind] public ClipPlayer effectAnimation = null!;
    [Bind(Optional = true)] public SceneObject? spineParent;
    [Bind(Optional = true)] public Widget? spineRenderQueueWidget;

    private PortraitSpineCharacter? spineCharacter;

    /// <summary>Portraits that were asked for earlier come too late.</summary>
    private int asked;

    public bool isPlayAnimation { get; private set; }

    protected override void OnDisable()
    {
        // If the object is switched off midway, a flag left on would keep the popup's back button
        // blocked. CoPlay ends by switching the object off, so the figure is removed then as well.
        isPlayAnimation = false;
        ClearFigure();
    }

    private void ClearFigure()
    {
        // Rises even when no figure is there, because one that is still loading has to be
        // recognised as late.
        asked++;
        if (spineCharacter != null)
            Destroy(spineCharacter.SceneObject);
        spineCharacter = null;
    }

    public void Initialize(SkillSlot slot, string skillAction, int targetLevel, IReadOnlyList<ParcelInfo> ingredients)
    {
        // The row of the new level supplies name, icon and colour. Without it the method stops
        // before writing anything.
        if (DataManager.Need<SkillData>().GetData(skillAction, targetLevel) is not { IsEmpty: false } row)
            return;
        lastLevelLabel.Text = UIService.GetParcelLevelText(targetLevel - 1);
        currentLevelLabel.Text = UIService.GetParcelLevelText(targetLevel);
        if (skillNameLabel != null)
            skillNameLabel.Text = DataManager.Need<LocalizeEtcData>().GetSkillName(row.LocalizeSkillId);
        foreach (var icon in icons)
            UIService.SetSkillIconParcelTexture(icon, row.IconName);
        foreach (var ground in iconBGs)
            ground.Color = UIService.GetSkillBGColor(row.BulletType);
        ShowSpent(ingredients);
    }

    /// <summary>The items that were given for it.</summary>
    private void ShowSpent(IReadOnlyList<ParcelInfo> ingredients)
    {
        for (var i = 0; i < slotLights.Length; i++)
        {
            slotLights[i].SetActive(i < ingredients.Count);
            // The same index is used for lights and item sprites, so itemSlots needs an entry for
            // each light that is switched on.
            if (i < ingredients.Count)
                UIService.SetItemSprite(itemSlots[i], ingredients[i].Key.Id);
        }
        // The row is arranged after the lights are switched, because which of them are active
        // decides the layout.
        if (slotLights is [var first, ..] && first.Transform.Parent?.SceneObject.GetComponent<Flow>() is Flow row)
        {
            row.HidesInactive = true;
            row.Arrange();
        }
    }

    /// <summary>The student is heard for every skill, and seen for the greatest.</summary>
    public void LoadSpineCharacter(long characterId)
    {
        // The voice is asked for before the check for a figure, so a controller without a place
        // for one still speaks.
        AudioService.CreateCommonVoicePlayInfo(VoiceEvent.SkillLevelUp, characterId, static voice =>
        {
            if (voice != null)
                SoundManager.Instance.PlayVoice(voice.SoundClip);
        });
        if (spineParent == null || spineRenderQueueWidget == null)
            return;
        ClearFigure();
        // Taken after ClearFigure has raised the counter. If the controller is switched off or
        // asks again while this loads, the numbers differ and the late figure is destroyed.
        var mine = asked;
        UIService.LoadPortraitSpineCharacterAsync(characterId, spineParent, spineRenderQueueWidget, loaded =>
        {
            if (loaded == null)
                return;
            if (mine != asked || this == null)
            {
                Destroy(loaded.SceneObject);
                return;
            }
            spineCharacter = loaded;
            UILobbyContainer.SetLayerRecursive(loaded.Transform);
            loaded.PlayUIDefaultAnimation();
        }, false, false);
    }

    public IEnumerator CoPlay()
    {
        // Input is held for as long as this routine runs and is released when it ends.
        using var hold = InputProtecter.Hold(InputLayer.Animation);
        isPlayAnimation = true;
        SceneObject.SetActive(true);
        // Without a clip there is nothing to wait for, and the object is switched on and off again
        // in the same step.
        if (effectAnimation.Clip is AnimationClip clip)
            yield return Utility.Play(effectAnimation, clip.Name, false, null);
        SceneObject.SetActive(false);
        isPlayAnimation = false;
    }
}
