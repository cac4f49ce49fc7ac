/*
 * Fills the first page of the student screen and opens the popups that hang from it. SetData is
 * the way in: it keeps the detail data, shows either the equipment of an owned student or the
 * means of getting one that isn't, then fills the skill panels, checks the gated buttons and lets
 * Reopen bring back a growth popup. The button handlers read the kept data when they run, so
 * SetData has to come before them. RecordOpenPopupName carries state across a visit to the shop or
 * the inventory: the growth openers write it, and Reopen reads or clears it.
 */
namespace Zorv.Screens;

/// <summary>
/// The first page of a student: her skills, weapon and keepsake, and the ways to make them grow. For one that isn't owned: how she can
/// be called.
/// </summary>
public sealed class UICharacterBasicInfo : Behaviour
{
    /// <summary>
    /// Compared in IsFromDetour with the Name of the UI that was opened last. A name added here
    /// makes Reopen bring the growth popup back after that screen too, and makes the growth popups
    /// get false as their last argument.
    /// </summary>
    private static readonly string[] Detours = [nameof(UINonEquipmentInventory), nameof(UIShop)];

    [Bind(Optional = true)] public UICharacterInfo? characterInfo;
    [Bind(Optional = true)] public UICharacterWeaponInfo? weaponInfo;
    [Bind(Optional = true)] public UIGearCard? gearSlot;
    [Bind(Optional = true)] public List<UISkillInfo> skillInfoItems = [];
    [Bind(Optional = true)]
    public ZorvButton? secretstoneExchangeButton, detailButton, weaponButton, gearButton, weaponGrowthButton,
        equipmentGrowthButton, skillGrowthButton;
    [Bind(Optional = true)] public Label? secretStoneCount, displayExplanationLabel;
    [Bind(Optional = true)] public Picture? secretStoneIcon;
    [Bind(Optional = true)]
    public SceneObject? enableExchangeButton, disableExchangeButton, weaponGrowthDisableButton,
        equipmentGrowthDisable, gachaWindow, gainWindow;
    [Bind(Optional = true)] public List<TweenAlpha> equipBoundEffects = [];

    private CharacterDetailData? detailInfo;
    /// <summary>
    /// May be null, so the methods for equipment, weapon and gear test it first, and ShowSkills
    /// then takes the skills from the table instead.
    /// </summary>
    private CharacterObject? charObj;

    /// <summary>The growth popup that the player left for the shop; it opens again on the way back.</summary>
    public string RecordOpenPopupName { get; set; } = "";

    private static ZorvAccount Account => ZorvAccount.Instance;

    protected override void OnCreate()
    {
        // The callback reads detailInfo when the popup is set up, so it gets the student that
        // SetData stored last.
        On(detailButton, () => UIManager.Instance.OpenAsync<UIPopup_StatDetail>(popup => popup.Initialize(detailInfo!)));
        On(skillGrowthButton, OpenSkillGrowth);
        On(equipmentGrowthButton, OpenEquipmentGrowth);
        On(weaponGrowthButton, OpenWeaponGrowth);
        On(weaponButton, OpenWeapon);
        On(gearButton, OpenGear);
        // Exchange runs after the player has confirmed; the other answer does nothing.
        On(secretstoneExchangeButton,
            () => UIManager.Instance.OpenMessagePopup("Popup_SecretStonExchage_Notice", [], Exchange, static () => { }));
        this.Hear<EquipmentSlotClickMessage>(OnSlotClicked);

        // The buttons are optional bindings, so a layout without one of them gets no handler for
        // it and doesn't fail.
        static void On(ZorvButton? button, Action action)
        {
            if (button != null)
                button.onClick.Add(action);
        }
    }

    public void SetData(CharacterDetailData detailInfo)
    {
        this.detailInfo = detailInfo;
        charObj = detailInfo.CharObj;
        if (detailInfo.State == CharacterDetailDisplayState.HasCharacter)
        {
            ShowEquipment();
        }
        else
        {
            // Goes before ShowStones, which overwrites both the text and the windows when it finds
            // no recipe.
            SetCharaterInfoDisplay(detailInfo.State, "UI_Gacha_Student_Detail");
            if (detailInfo.State == CharacterDetailDisplayState.ExchangeCharacterByGoods)
                ShowStones();
        }
        ShowSkills();
        // Inactive children are included, so a button that ShowEquipment has just hidden is
        // checked as well.
        foreach (var gate in GetComponentsInChildren<OpenConditionButtonController>(includeInactive: true))
            gate.Check(true);
        // Comes last, since it may open a popup over the page that has just been filled.
        Reopen();
    }

    private void ShowEquipment()
    {
        if (charObj is not CharacterObject character)
            return;
        if (weaponInfo != null)
            weaponInfo.DefaultImageSetData(character.ServerId, character.HasWeapon);
        if (gearSlot != null)
            gearSlot.SetData(character);
        Utility.SetActive(weaponGrowthButton, character.HasWeapon);
        Utility.SetActive(weaponGrowthDisableButton, !character.HasWeapon);
        // A slot counts as worn when its server id is above 0. Ids of 0, 0 and 0 without a gear
        // give false, and the disabled sign takes the place of the growth button; one id of 57, or
        // a gear alone, gives true.
        var wearsSomething = character.EquipmentServerIds.Exists(static id => id > 0) || Account.GearListInfo.HasGear(character.ServerId);
        Utility.SetActive(equipmentGrowthButton, wearsSomething);
        Utility.SetActive(equipmentGrowthDisable, !wearsSomething);
    }

    private void SetCharaterInfoDisplay(CharacterDetailDisplayState state, string key)
    {
        if (displayExplanationLabel != null)
            displayExplanationLabel.Text = DataManager.Need<LocalizeData>().GetText(key);
        // At most one of the two windows shows, and a state that is neither of these hides both.
        Utility.SetActive(gainWindow, state == CharacterDetailDisplayState.ExchangeCharacterByGoods);
        Utility.SetActive(gachaWindow, state == CharacterDetailDisplayState.DefaultInfo);
    }

    private void ShowStones()
    {
        // Without a recipe she can't be had for stones, so the page takes the look of DefaultInfo
        // with a text of its own. The state in detailInfo stays as it is.
        if (!DataManager.Need<RecipeData>().TryGetRecipeIngredientExcel(detailInfo!.CharacterExcel.CombineRecipeId, out var recipe))
        {
            SetCharaterInfoDisplay(CharacterDetailDisplayState.DefaultInfo, "UI_CharacterDetail_CannotStoneChange");
            return;
        }
        // One ingredient that is short turns this to false for good: 80 owned of 120 needed shows
        // the disabled sign. There is a single label and a single icon, so with several
        // ingredients they end on the last one written.
        var canPay = true;
        for (var i = 0; i < recipe.IngredientIdLength; i++)
        {
            var owned = Account.ItemInventory.GetCountSum(recipe.IngredientId(i));
            canPay &= owned >= recipe.IngredientAmount(i);
            if (secretStoneCount != null)
                secretStoneCount.Text = UIService.SetStackCountMaterialApplyTextColor(owned, recipe.IngredientAmount(i));
            if (DataManager.Need<ItemData>().TryGetData(recipe.IngredientId(i), out var stone))
                UIService.SetItemParcelTexture(secretStoneIcon, stone.Icon);
        }
        Utility.SetActive(enableExchangeButton, canPay);
        Utility.SetActive(disableExchangeButton, !canPay);
    }

    private void ShowSkills()
    {
        var info = detailInfo!;
        // An owned student's skills come from her own record. Otherwise the table is asked by her
        // id, and the panels get a level instead of a server id.
        var isOwned = info.State == CharacterDetailDisplayState.HasCharacter && charObj != null;
        var list = isOwned ? charObj!.CharacterSkillListExcel
            : DataManager.Need<CharacterData>().GetCharacterSkillListData(info.ShowCharacterId, 0, 0, false);
        // Shared by the four calls of Fill, so the panels fill up without gaps across the kinds of
        // skill. The panels from here onward are hidden at the end; with an empty list that is the
        // whole set.
        var next = 0;
        if (!list.IsEmpty)
        {
            Fill(SkillSlot.ExSkill01, list.GetExSkillGroupIdArray());
            Fill(SkillSlot.PublicSkill01, list.GetPublicSkillGroupIdArray());
            Fill(SkillSlot.Passive01, list.GetPassiveSkillGroupIdArray());
            Fill(SkillSlot.ExtraPassive01, list.GetExtraPassiveSkillGroupIdArray());
        }
        for (var i = next; i < skillInfoItems.Count; i++)
            skillInfoItems[i].SceneObject.SetActive(false);

        // The slot follows the place in groups, the panel follows next. If next is 2 and the first
        // passive group is empty, the second one goes to panel 2 as Passive01 + 1, not as
        // Passive01. Groups that find no panel left are dropped.
        void Fill(SkillSlot first, string[] groups)
        {
            for (var i = 0; i < groups.Length && next < skillInfoItems.Count; i++)
            {
                if (UISkillInfo.IsEmptyGroup(groups[i]))
                    continue;
                var panel = skillInfoItems[next];
                var level = info.IsShowMaxStat() ? CharacterDBService.GetSkillMaxLevel(first) : 1;
                // A panel that answers false isn't counted, so the following group tries the same
                // panel again.
                if (!(isOwned ? panel.SetData(first + i, charObj!.ServerId, groups[i], -1, true)
                    : panel.SetDataDefault(first + i, info.ShowCharacterId, groups[i], level, true)))
                    continue;
                panel.SceneObject.SetActive(true);
                next++;
            }
        }
    }

    // Equipment.

    public void PlayEquipmentBoundEffect(int index)
    {
        if (index < 0 || index >= equipBoundEffects.Count)
            return;
        var flash = equipBoundEffects[index];
        flash.SceneObject.SetActive(true);
        // The end of one flash hides the whole list, so a flash still running on another slot goes
        // with it.
        flash.OnFinished.Set(() => equipBoundEffects.ForEach(static other => other.SceneObject.SetActive(false)));
        flash.PlayForward();
        flash.ResetToBeginning();
    }

    public void PlayCanMountedTween(CharacterObject character)
    {
        if (gearSlot != null)
            gearSlot.PlayCanMountedTween(character);
    }

    /// <summary>Only a free place for which something lies ready leads on.</summary>
    private void OnSlotClicked(EquipmentSlotClickMessage told)
    {
        // The inventory is searched by the unique id of the message, while the popup gets the slot
        // index.
        if (charObj is CharacterObject character && !character.IsLockEquipSlot(told.SlotIndex) && !character.IsEquipped(told.SlotIndex)
            && Account.EquipmentInventory.FindEquipment(told.UniqueId, false) != null)
            UIManager.Instance.OpenAsync<UIEquipmentChangePopup>(popup => popup.Initialize(character, told.SlotIndex));
    }

    // Popups.

    private static bool IsFromDetour => UIManager.Instance.LastOpenUI is UIBase last && last != null && Detours.Contains(last.Name);

    /// <summary>
    /// The name is recorded in the callback, once the popup is there to be set up. IsFromDetour is
    /// read at that moment too.
    /// </summary>
    private void OpenSkillGrowth() => UIManager.Instance.OpenAsync<UIPopup_Skill_LevelUp>(popup =>
    {
        popup.Initialized(detailInfo!.ShowCharacterId, !IsFromDetour);
        RecordOpenPopupName = nameof(UIPopup_Skill_LevelUp);
    });

    /// <summary>
    /// Relies on charObj being set, as OpenWeaponGrowth does; their buttons belong to an owned
    /// student.
    /// </summary>
    private void OpenEquipmentGrowth() => UIManager.Instance.OpenAsync<UIEquipmentGrowth>(popup =>
    {
        popup.Initialized(charObj!, !IsFromDetour);
        RecordOpenPopupName = nameof(UIEquipmentGrowth);
    });

    private void OpenWeaponGrowth() => UIManager.Instance.OpenAsync<UIPopup_WeaponGrowth>(popup =>
    {
        popup.Initialized(charObj!.ServerId, !IsFromDetour);
        RecordOpenPopupName = nameof(UIPopup_WeaponGrowth);
    });

    private void OpenWeapon()
    {
        if (charObj is not CharacterObject character)
            return;
        // A weapon missing from the table gets a notice instead of the popup.
        if (DataManager.Need<WeaponData>().TryGetWeaponExcel(character.UniqueId, out _))
            UIManager.Instance.OpenAsync<UIPopup_WeaponInfo>(popup => popup.SetData(character.ServerId));
        else
            UIManager.Instance.OpenMessagePopup("UI_Popup_Will_Be_Added");
    }

    private void OpenGear()
    {
        if (charObj is CharacterObject character && DataManager.Need<GearData>().TryGetGearDataByCharacterId(character.UniqueId, 1, out _))
            UIManager.Instance.OpenAsync<UIPopup_GearInfo>(popup => popup.SetData(character.ServerId));
    }

    private void Reopen()
    {
        // Arriving from elsewhere forgets the name, so an old popup can't return later. After a
        // detour the popup opens if UIManager knows it and it is inactive. A name other than the
        // two compared below leads to the weapon growth, so a fourth popup needs its own case.
        var left = RecordOpenPopupName;
        if (!IsFromDetour)
            RecordOpenPopupName = "";
        else if (left != "" && UIManager.Instance.Get(left) is { SceneObject.ActiveSelf: false })
            (left == nameof(UIPopup_Skill_LevelUp) ? OpenSkillGrowth
                : left == nameof(UIEquipmentGrowth) ? (Action)OpenEquipmentGrowth : OpenWeaponGrowth)();
    }

    /// <summary>Stone, student and recipe share one id. The screen around hears the answer.</summary>
    private void Exchange()
    {
        // The ingredient is read at index 0 below, so a recipe without ingredients has to end
        // here.
        if (!DataManager.Need<RecipeData>().TryGetRecipeIngredientExcel(detailInfo!.CharacterExcel.CombineRecipeId, out var recipe)
            || recipe.IngredientIdLength == 0)
            return;
        NetworkTaskManager.Send(new RecipeCraftNetworkTask
        {
            CraftUniqueId = recipe.IngredientId(0),
            IngredientUniqueId = recipe.IngredientId(0),
        });
    }
}
