/*
 * Shows one owned vehicle at a time on three pages: words, level and stars. The caller gives the
 * list of server ids and the one to start with, and the arrows walk that list. The screen keeps
 * only the id and looks the vehicle up anew whenever it is needed. SetData puts the model on the
 * stage, sets the red dots and then the tab, whose change event leads to ShowPage, and that fills
 * the page in view. The info panel and its weapon part also serve on their own, and hide when they
 * get null.
 */
namespace Zorv.Screens;

/// <summary>One of the player's vehicles, as it stands before her and in words, and how it grows. Arrows lead to the others.</summary>
public sealed class UITSSDetail : UIBase
{
    /// <summary>
    /// The page numbers that go to InfoTab.SetTab and come back in ShowPage, so they have to agree
    /// with the order of the tabs.
    /// </summary>
    public const int Words = 0, Level = 1, Stars = 2;

    [Bind] public UITSSInfo tSSInfo = null!;
    [Bind] public IntTabController InfoTab = null!;
    [Bind] public UITSSGrowth_LevelUpEstimation LevelUInfo = null!;
    [Bind] public UITSSGrowth_TranscendneceEstimation TranscendenceInfo = null!;
    [Bind(Optional = true)] public SceneObject? levelUpButtonRedDot, transcendenceButtonRedDot;
    [Bind] public ModelStage ModelObject = null!;
    [Bind] public ZorvButton leftButton = null!, rightButton = null!;

    private List<long> vehicles = [];
    /// <summary>
    /// The id of the vehicle in view. It is normally one of those in vehicles; if it isn't, the
    /// arrows do nothing.
    /// </summary>
    private long serverId;

    protected override void OnCreate()
    {
        base.OnCreate();
        leftButton.onClick.Add(() => Turn(-1));
        rightButton.onClick.Add(() => Turn(1));
        InfoTab.OnChanged += ShowPage;
        // Both answers refresh the dots, since growth changes what the vehicle can do next. The
        // pages hear the same messages for themselves.
        this.Hear<TSSLevelUpResponseMessage>(_ => SetDots());
        this.Hear<TSSTranscendenceResponseMessage>(_ => SetDots());
    }

    /// <summary>
    /// Has to run before OnOpened, which reads the list for the arrows and the id for the first
    /// page.
    /// </summary>
    public void Initialize(List<long> vehicles, long serverId) => (this.vehicles, this.serverId) = (vehicles, serverId);

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        UIManager.Instance.RecordLogEnterUI(Name);
        // With a single vehicle an arrow would only lead back to it, so both are hidden.
        Utility.SetActive(leftButton, vehicles.Count > 1);
        Utility.SetActive(rightButton, vehicles.Count > 1);
        SetData(Words);
    }

    /// <summary>Behind the last comes the first.</summary>
    private void Turn(int step)
    {
        // An id that isn't in the list ends here. That also covers an empty list, which would
        // otherwise make the remainder below divide by zero.
        if (vehicles.IndexOf(serverId) is not (>= 0 and var place))
            return;
        // The count is added because a remainder in C# keeps the sign of a negative number. With
        // three vehicles, left from place 0 gives (0 - 1 + 3) % 3 = 2, and right from place 2
        // gives (2 + 1 + 3) % 3 = 0.
        serverId = vehicles[(place + step + vehicles.Count) % vehicles.Count];
        SetData(InfoTab.Current);
    }

    /// <summary>
    /// Null when the garage doesn't hold the id or the vehicle has no data row. The members that
    /// use it treat null as nothing to show.
    /// </summary>
    private TSSObject? Vehicle => ZorvAccount.Instance.TSSInventory.Find(serverId) is { HasRow: true } vehicle ? vehicle : null;

    private void SetData(int page)
    {
        if (Vehicle is not TSSObject vehicle)
            return;
        UITSSInfo.ShowSelectModel(vehicle, ModelObject);
        SetDots();
        // The pages get their vehicle only through ShowPage, which listens to the tab. Turn
        // therefore changes serverId first and sets even the current tab again.
        InfoTab.SetTab(page);
    }

    private void ShowPage(bool on, int page)
    {
        // The event also tells of the tab that goes off. Only the one that comes on decides what
        // is seen.
        if (!on)
            return;
        // Null hides the words, as UITSSInfo.SetData switches its own object. The two growth pages
        // are switched here instead and filled only when they are in view.
        tSSInfo.SetData(page == Words ? Vehicle : null);
        LevelUInfo.SceneObject.SetActive(page == Level);
        TranscendenceInfo.SceneObject.SetActive(page == Stars);
        if (page == Level)
            LevelUInfo.SetData(Vehicle);
        else if (page == Stars)
            TranscendenceInfo.SetData(Vehicle);
    }

    private void SetDots()
    {
        if (Vehicle is not TSSObject vehicle)
            return;
        Utility.SetActive(levelUpButtonRedDot, RedDotService.CanTSSLevelUp(vehicle));
        Utility.SetActive(transcendenceButtonRedDot, RedDotService.CanCharacterTranscendence(vehicle));
    }

    public override void Sample()
    {
        var garage = SampleVehicles.Fill();
        Initialize(garage.ConvertAll(static vehicle => vehicle.ServerId), garage[0].ServerId);
    }
}

/// <summary>A vehicle in words: what it can do, and which students may ride it.</summary>
public sealed class UITSSInfo : Behaviour
{
    [Bind]
    public Label NameText = null!, SchoolNameText = null!, LvText = null!, ExpLabel = null!, ProfileLabel = null!,
        SkillNameText = null!, SkillInfoText = null!;
    [Bind] public Label AttackPowerLabel = null!, DefensePowerLabel = null!, MaxHpLabel = null!, HealPowerLabel = null!;
    [Bind] public Slider LevelGauge = null!;
    [Bind] public SceneObject[] GradeIconForeGroundList = [];
    [Bind] public SceneObject EmptyInteraction = null!;

    /// <summary>Students that the player hasn't met are covered.</summary>
    [Bind] public UICharacterCard[] InteractionCharater = [];
    [Bind(Optional = true)] public UITSSCard? TSSCard;
    [Bind(Optional = true)] public UITSSWeaponInfo? WeaponInfo;

    /// <summary>
    /// Shared by the collection, the detail screen and the inventory. The offset comes from the
    /// vehicle's own row, so each model can be set right on the stage in the data.
    /// </summary>
    public static void ShowSelectModel(TSSObject vehicle, ModelStage stage)
    {
        var row = vehicle.TacticalSupportSystemExcel;
        stage.Show(vehicle.SpineCharacterName, new(row.InventoryOffsetX, row.InventoryOffsetY, row.InventoryOffsetZ));
    }

    /// <summary>
    /// Null hides the whole panel and leaves the old texts in it; the next vehicle overwrites them.
    /// </summary>
    public void SetData(TSSObject? vehicle)
    {
        SceneObject.SetActive(vehicle != null);
        if (vehicle == null)
            return;
        if (TSSCard != null)
            TSSCard.SetData(vehicle, false, RewardTag.Default);
        if (WeaponInfo != null)
            WeaponInfo.SetData(vehicle);
        NameText.Text = vehicle.Name;
        SchoolNameText.Text = UIService.GetSchoolName(vehicle.School);
        ProfileLabel.Text = vehicle.Description;
        // Grade 3 lights the icons 0 to 2 and turns the rest off, so a panel that is used again
        // keeps no stars from the vehicle before.
        for (var i = 0; i < GradeIconForeGroundList.Length; i++)
            GradeIconForeGroundList[i].SetActive(i < vehicle.StarGrade);
        LvText.Text = UIService.GetParcelLevelText(vehicle.Level);
        ExpLabel.Text = vehicle.GetExpText(true);
        LevelGauge.Value = vehicle.GetExpRatio();
        foreach (var (label, stat) in new[] { (AttackPowerLabel, StatType.AttackPower), (DefensePowerLabel, StatType.DefensePower),
            (MaxHpLabel, StatType.MaxHP), (HealPowerLabel, StatType.HealPower) })
            label.Text = $"{vehicle.CurrentStatValue(stat)}";
        ShowSkill(vehicle);
        var riders = vehicle.TacticalSupportSystemExcel;
        EmptyInteraction.SetActive(riders.InteractionCharLength == 0);
        for (var i = 0; i < InteractionCharater.Length; i++)
        {
            // The cards set the limit: riders beyond the last card aren't shown. Cards beyond the
            // last rider are hidden and skipped, so InteractionChar is read only below its length.
            InteractionCharater[i].SceneObject.SetActive(i < riders.InteractionCharLength);
            if (i >= riders.InteractionCharLength)
                continue;
            InteractionCharater[i].SetUI(ParcelType.Character, riders.InteractionChar(i), -1, true, RewardTag.Default);
            // UsingMark serves as the cover here: it is on when the inventory holds no character
            // with this id.
            Utility.SetActive(InteractionCharater[i].UsingMark,
                !ZorvAccount.Instance.CharacterInventory.HasObjectWithSameUniqueId(riders.InteractionChar(i)));
        }
    }

    /// <summary>Most have no card of their own: what they do is to come.</summary>
    private void ShowSkill(TSSObject vehicle)
    {
        var list = vehicle.CharacterSkillListExcel;
        // The vehicle's own first skill group is taken if it exists and isn't empty, otherwise the
        // group of what it summons. The length is checked before index 0 is read.
        var group = !list.IsEmpty && list.ExSkillGroupIdLength > 0 && !UISkillInfo.IsEmptyGroup(list.ExSkillGroupId(0))
            ? list.ExSkillGroupId(0) : vehicle.TacticalSupportSystemExcel.SummonSkilllGroupId;
        // Skill data is asked for level 1 at least, so a stored level of 0 still finds the text of
        // the first level.
        var skill = DataManager.Need<SkillData>()
            .GetData(group, Math.Max(1, CharacterDBService.GetSkillLevel(vehicle.DB, SkillSlot.LeaderSkill01)));
        // A skill without data clears both labels, so the words of the vehicle before don't stay.
        var texts = DataManager.Need<LocalizeEtcData>();
        (SkillNameText.Text, SkillInfoText.Text) = skill.IsEmpty ? ("", "")
            : (texts.GetSkillName(skill.LocalizeSkillId), texts.GetSkillDescription(skill.LocalizeSkillId));
    }
}

/// <summary>What a vehicle shoots with.</summary>
public sealed class UITSSWeaponInfo : Behaviour
{
    [Bind(Optional = true)] public Picture? weaponTexture;
    [Bind(Optional = true)] public Label? weaponType, weaponName;

    /// <summary>
    /// The picture and labels are optional, so a layout may leave some out. Null hides the whole
    /// part.
    /// </summary>
    public void SetData(TSSObject? vehicle)
    {
        SceneObject.SetActive(vehicle != null);
        if (vehicle == null)
            return;
        UIService.SetWeaponTexture(weaponTexture, vehicle.WeaponTextureDir);
        Utility.SetText(weaponType, $"{vehicle.WeaponType}");
        Utility.SetText(weaponName, DataManager.Need<LocalizeEtcData>().GetName(vehicle.WeaponNameLocalizeKey));
    }
}
