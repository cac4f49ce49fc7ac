/*
 * Shows a student's gear in a popup with two tabs, lists what each tier brings and sends the
 * request to unlock it. The popup's SetData finds the student and the gear, fills UIGearInfo and
 * gives the options, sorted by tier, to the scroll list, whose rows pass them on to UIGearOption.
 * The mount button uses the server id that SetData has stored, so SetData has to come first. The
 * response, not the click, refreshes the detail screen and closes the popup.
 */
namespace Zorv.Screens;

/// <summary>A student's keepsake in words.</summary>
public sealed class UIGearInfo : Behaviour
{
    [Bind(Optional = true)] public Label? levelLabel, tierLabel, nextTierLabel, gearName, gearDescription;
    [Bind(Optional = true)] public Picture[] images = [];

    public void SetData(GearObject? asset)
    {
        if (asset == null)
            return;
        Utility.SetText(levelLabel, UIService.GetParcelLevelText(asset.Level));
        Utility.SetText(tierLabel, UIService.GetParcelTierText(asset.Tier));
        // The next tier comes from the row that the current one points to. If there is no such
        // row, this label is not written.
        if (asset.HasRow && DataManager.Need<GearData>().TryGetGearExcel(asset.CharacterGearExcel.NextTierEquipment, out var next))
            Utility.SetText(nextTierLabel, UIService.GetParcelTierText(next.Tier));
        Utility.SetText(gearName, asset.Name);
        Utility.SetText(gearDescription, asset.Description);
        SetImage(asset);
    }

    public void SetImage(GearObject? asset)
    {
        foreach (var image in images)
            UIService.SetEquipmentParcelTexture(image, asset?.TextureDir);
    }
}

/// <summary>What a tier brings: a value, or a better skill.</summary>
public sealed class UIGearOption : Behaviour
{
    [Bind] public SceneObject status = null!;
    [Bind] public Label statNameLabel = null!, statValueLabel = null!;
    [Bind(Optional = true)] public UISkillInfo? skillInfo;

    public void SetData(GearOptionDataInfo info)
    {
        // The skill group decides the kind: an option that names a group is shown as a skill, and
        // one with an empty group as a stat with its value.
        var isSkill = !UISkillInfo.IsEmptyGroup(info.AfterSkillGroupId);
        status.SetActive(!isSkill);
        Utility.SetActive(skillInfo, isSkill);
        if (!isSkill)
        {
            // The value is worked out from the option's own range and maximum level and the
            // general maximum for gear. The level of the gear that the student wears plays no
            // part.
            var value = BattleEntityStatFactory.CalcEquipmentLevelStat(info.StatLevelUpType, info.MinStatValue, info.MaxStatValue,
                (int)info.MaxLevel, GearData.GetMaxLevel());
            statNameLabel.Text = UIService.GetEquipmentStatTypeString(info.StatType);
            statValueLabel.Text = HeroStatTypeValueDisplay.TextOf(info.StatType, value);
            return;
        }
        // The skill panel needs the server id of an owned student, so without one it isn't filled.
        if (skillInfo == null || ZorvAccount.Instance.CharacterInventory.FindObjectsSameUniqueId(
            info.CharacterId)?[0] is not CharacterObject character)
            return;
        var list = DataManager.Need<CharacterData>().GetCharacterSkillListData(info.CharacterId, 0, 0, false);
        // The slot is looked up through the group that is being replaced, while the panel below is
        // given the group that takes its place. An empty skill list gives SkillSlot.None.
        var slot = list.IsEmpty ? SkillSlot.None : SkillService.GetSkillSlot(list, info.PreviousSkillGroupId ?? "");
        skillInfo.SetData(slot, character.ServerId, info.AfterSkillGroupId!, -1, false);
    }
}

public sealed class GearInfoScrollController : ScrollViewController<GearOptionDataInfo>;

public sealed class GearOptionSlotElement : ScrollViewElement<GearOptionDataInfo>
{
    [Bind] public UIGearOption option = null!;
    [Bind] public Label tierLabel = null!;

    /// <summary>Tiers that she hasn't reached are dimmed.</summary>
    public override void SetData(GearOptionDataInfo info)
    {
        var gear = ZorvAccount.Instance.CharacterInventory.FindObjectsSameUniqueId(info.CharacterId) is [var character, ..]
            ? ZorvAccount.Instance.GearListInfo.Find(character.ServerId) : null;
        // A comparison with null is false, so a student without gear has all tiers dimmed. With
        // gear of tier 2, options of tiers 1 and 2 are at full strength and tier 3 is at 0.6.
        if (GetComponent<Widget>() is Widget widget)
            widget.Alpha = gear?.Tier >= info.Tier ? 1 : 0.6f;
        tierLabel.Text = UIService.GetParcelTierText(info.Tier);
        option.SetData(info);
    }
}

/// <summary>A student's keepsake: what it is, what it brings, and the moment in which she begins to wear it.</summary>
public sealed class UIPopup_GearInfo : UIBase
{
    [Bind] public UIGearInfo gearInfo = null!;
    [Bind] public IntTabController tabController = null!;
    [Bind] public SceneObject info = null!, profile = null!;
    [Bind(Optional = true)] public SceneObject? btnType1, btnType2;
    [Bind(Optional = true)] public ZorvButton? mountBtn;
    [Bind] public GearInfoScrollController scrollController = null!;
    [Bind(Optional = true)] public Label? openFavorLabel;

    /// <summary>
    /// Kept for the mount request, which is sent long after SetData has returned.
    /// </summary>
    private long characterServerId;

    protected override void OnCreate()
    {
        base.OnCreate();
        if (mountBtn != null)
            mountBtn.onClick.Add(OnCliCkMount);
        tabController.OnChanged += (on, key) =>
        {
            if (!on)
                return;
            info.SetActive(key == 0);
            profile.SetActive(key == 1);
        };
        this.Hear<CharacterGearUnlockResponseMessage>(answer =>
        {
            // A refused request leaves the popup open and the detail screen as it was.
            if (answer.Error != WebAPIErrorCode.None)
                return;
            if (UIManager.Instance.Get<UICharacterDetail>() is { SceneObject.ActiveSelf: true } detail)
            {
                detail.SetData();
                // The constant counts slots from 1 and the motion from 0, so a constant of 4 would
                // give 3. The request in OnCliCkMount sends the constant unchanged.
                detail.ApplyEquipMountMotion((int)ConstData.CommonData.CharacterEquipmentGearSlot - 1);
            }
            UIManager.Instance.Close(this);
        });
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // Tab 0 is chosen at each opening, a return included, so the popup starts with the info
        // and not the profile.
        tabController.SetTab(0);
    }

    public void SetData(long characterServerId)
    {
        this.characterServerId = characterServerId;
        var account = ZorvAccount.Instance;
        if (account.CharacterInventory.Find(characterServerId) is not CharacterObject character)
            return;
        var gear = account.GearListInfo.Find(characterServerId);
        // Tier 1 is asked for whatever tier is worn, because its row holds the rank that opens the
        // gear. Without it the error is logged and the rest of the popup isn't filled.
        if (!DataManager.Need<GearData>().TryGetGearDataByCharacterId(character.UniqueId, 1, out var first))
        {
            Log.Error($"Not Found EquipmentGearExcel Data About {character.UniqueId}");
            return;
        }
        // Mounting takes both: no gear yet and enough favor. With a required rank of 15, a student
        // at 15 without gear gets the second button group; one at 14, or one who has gear, gets
        // the first.
        var canMount = gear == null && character.FavorRank >= first.OpenFavorLevel;
        if (btnType1 != null)
            btnType1.SetActive(!canMount);
        if (btnType2 != null)
            btnType2.SetActive(canMount);
        // The required rank is of no interest once the gear is there, so the label is emptied
        // then.
        if (openFavorLabel != null)
            openFavorLabel.Text = gear != null ? ""
                : string.Format(GameSetting.LanguageCultureInfo, DataManager.Need<LocalizeData>().GetText("Required_FavorRank_Text"),
                    first.OpenFavorLevel);
        // Before mounting, an object built from the tier 1 row stands in as a preview.
        gearInfo.SetData(gear ?? new GearObject(GearDBFactory.Create(first.Id)));
        scrollController.ClearItems();
        // The list was cleared above, so it stays empty when there are no options. They are sorted
        // by tier because the rows appear in the order in which they are added.
        if (DataManager.Need<GearData>().TryGetGearOptionDatasByCharacterId(character.UniqueId, out var options))
            scrollController.AddItems(options!.OrderBy(static option => option.Tier));
        scrollController.ResetScroll();
    }

    public void OnCliCkMount() => NetworkTaskManager.Send(new CharacterGearUnlockNetworkTask
    {
        TargetCharacterId = characterServerId,
        Index = (int)ConstData.CommonData.CharacterEquipmentGearSlot,
    });

    public override void Sample()
    {
        var students = SampleAccount.Fill().CharacterInventory.All;
        // The sample needs a student who has a tier 1 gear row, since SetData stops early for
        // others.
        SetData(students.First(static student => DataManager.Need<GearData>()
            .TryGetGearDataByCharacterId(student.UniqueId, 1, out _)).ServerId);
    }
}
