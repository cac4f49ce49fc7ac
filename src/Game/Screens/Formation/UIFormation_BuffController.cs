/*
 * Shows beside a team which bonuses its members bring, for three kinds: school buffs, event coins
 * and the bonds of the world raid. Initialize stores the team and calls RefreshBuff, which reads
 * the occupants anew each time, so it has to be called again after the team changes. Each kind has
 * its button, its lit and unlit objects, and a popup that opens on a click. A guide routine may
 * open the bond popup by itself once the team is ready.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>
/// What a stage grants to members of some schools, or how much more of an event's coins the team brings, beside it: lit while somebody
/// counts.
/// </summary>
public sealed class UIFormation_BuffController : Behaviour
{
    [Bind] public ZorvButton GroupBuffButton = null!;
    [Bind] public SceneObject GroupBuffRoot = null!, GroupBuffOn = null!, GroupBuffOff = null!;
    [Bind] public GroupBuffSlot[] GroupBuffSlots = [];
    [Bind] public ZorvButton EventBuffButton = null!;
    [Bind] public SceneObject EventBuffOnRoot = null!, EventBuffOffRoot = null!;
    [Bind] public EventBuffSlot[] EventBuffSlots = [];
    [Bind] public ZorvButton FavorBuffButton = null!;
    [Bind] public SceneObject FavorBuffOn = null!, FavorBuffOff = null!;
    [Bind] public Label FavorBuffLabel = null!;
    [Bind] public GroupBuffBonusUI GroupBuffBonusUI = null!;

    /// <summary>
    /// The waiting guide, kept so that a second Initialize can stop it before it starts another.
    /// </summary>
    private Routine? guide;

    public UIEchelonInfo? EchelonInfo { get; private set; }

    /// <summary>In some seasons of the world raid the bonds of the team count.</summary>
    public bool UseFavorBuffSeason { get; set; }

    /// <summary>
    /// Empty positions stay in the array as null, so an index still names its position. Before
    /// Initialize the array is empty.
    /// </summary>
    private CharacterObject?[] Strikers => [.. (EchelonInfo?.Positions ?? []).Select(static position => position.Occupant)];

    private CharacterObject?[] Specials => [.. (EchelonInfo?.SupportPositions ?? []).Select(static position => position.Occupant)];

    /// <summary>
    /// Needs all three: a season that counts bonds, a team opened from the world raid, and one that
    /// isn't fixed.
    /// </summary>
    private bool HasFavorBuff => UseFavorBuffSeason && EchelonInfo is { FromUI: UIFormation.From.WorldRaid, IsFixedEchelon: false };

    /// <summary>
    /// Looked up on each read. It is null for a team that comes from elsewhere than an event, and
    /// also when the event data has no such stage, so callers test it by pattern.
    /// </summary>
    private EventContentStageInfo? EventStage => EchelonInfo is { FromUI: UIFormation.From.EventContent or UIFormation.From.EventSubStage } team
        && DataManager.Need<EventContentData>().TryGetStageInfo(team.StageId, out var stage) ? stage : null;

    protected override void OnCreate()
    {
        GroupBuffButton.onClick.Add(OnClickGroupBuff);
        FavorBuffButton.onClick.Add(OnClickFavorBuff);
        EventBuffButton.onClick.Add(() =>
        {
            if (EventStage is { EventContentId: var id })
                UIManager.Instance.OpenAsync<UIEventBonusChar>(screen => screen.SetData(id));
        });
        GroupBuffBonusUI.BuffBonusDetailButton.onClick.Add(() =>
        {
            if (EchelonInfo is UIEchelonInfo team && team.GetGroupBuffAppliedStudents(false) is Dictionary<School, int> students)
                UIPopup_ConquestRecommandSchool.OpenForBattle(team.StageId, students);
        });
    }

    public void Initialize(UIEchelonInfo echelonInfo)
    {
        EchelonInfo = echelonInfo;
        RefreshBuff();
        // The guide starts only where the bond buff applies and the save data doesn't yet mark it
        // as seen.
        if (HasFavorBuff && !ClientSaveDataRepository.Instance.Get<WorldRaidSaveData>().GetCheckFavorBuffGuide())
        {
            StopRoutine(guide);
            guide = StartRoutine(CoShowFavorGuide());
        }
    }

    /// <summary>Once a season, as soon as a team stands.</summary>
    private IEnumerator CoShowFavorGuide()
    {
        // Waits frame by frame until the team reports that it is set up. Without a team the
        // pattern fails and the wait ends at once.
        while (EchelonInfo is { Init: false })
            yield return null;
        // The refresh in Initialize may have run before the positions were filled. This one sets
        // FavorBuffOn from the present members, and the next test reads that object's state.
        RefreshFavorBuff();
        if (!HasFavorBuff || !FavorBuffOn.ActiveSelf)
            yield break;
        // Marked as seen only past the test above, so an empty team doesn't use up the guide.
        ClientSaveDataRepository.Instance.Get<WorldRaidSaveData>().SaveFavorBuffGuide();
        OnClickFavorBuff();
    }

    private void RefreshFavorBuff()
    {
        FavorBuffButton.SceneObject.SetActive(HasFavorBuff);
        if (!HasFavorBuff)
            return;
        // Any member lights the buff, a borrowed one too, but the bonus below leaves borrowed
        // students out. A team of only borrowed students is therefore lit, with a bonus reckoned
        // from no ranks.
        CharacterObject[] members = [.. Strikers.Concat(Specials).OfType<CharacterObject>()];
        FavorBuffOn.SetActive(members.Length > 0);
        FavorBuffOff.SetActive(members.Length == 0);
        var bonus = DataManager.Need<WorldRaidData>().GetFavorBonus(members.Where(static who => who.AssistDB == null)
            .Select(static who => who.FavorRank));
        // The bonus is held in hundredths of a percent: 500 reads as "+5%".
        FavorBuffLabel.Text = $"+{bonus / 100}%";
    }

    private void OnClickFavorBuff()
    {
        // Both arrays are taken at the click, so the popup gets the team as it stood then, with
        // null for empty positions.
        var (strikers, specials) = (Strikers, Specials);
        if (HasFavorBuff && strikers.Concat(specials).OfType<CharacterObject>().Any())
            UIManager.Instance.OpenAsync<UIPopup_FavorRankBuff>(popup => popup.Initialize(strikers, specials));
    }

    public void RefreshBuff()
    {
        if (EchelonInfo is not UIEchelonInfo team)
            return;
        RefreshEventBuff(team);
        RefreshFavorBuff();
        // Null means that no school buff applies, and it hides both displays below. An empty
        // result still shows the weekly one, but unlit.
        var students = team.GetGroupBuffAppliedStudents(true);
        var ofConquest = team.ConquestBuff;
        GroupBuffBonusUI.SceneObject.SetActive(students != null && ofConquest != null);
        if (students != null && ofConquest is ConquestGroupBuffExcel row)
            GroupBuffBonusUI.RefreshUIForBuffTable(students, team.StageId, row);
        // A conquest buff takes precedence: once the team has one, the weekly table isn't asked
        // and its root is hidden.
        var buffs = students == null || ofConquest != null ? [] : DataManager.Need<WeekDungeonData>().FindGroupBuffs(team.StageId)?.ToArray() ?? [];
        GroupBuffRoot.SetActive(buffs.Length > 0);
        if (students == null || buffs.Length == 0)
            return;
        GroupBuffOn.SetActive(students.Count > 0);
        GroupBuffOff.SetActive(students.Count == 0);
        var levels = SkillService.GetWeekDungeonGroupBuffs(team.StageId) ?? [];
        for (var i = 0; i < GroupBuffSlots.Length; i++)
        {
            GroupBuffSlots[i].SceneObject.SetActive(i < buffs.Length);
            // A school without a member in the team isn't in the dictionary and counts as 0, which
            // dims its slot and shows "-".
            if (i < buffs.Length)
                GroupBuffSlots[i].SetData(buffs[i], students.GetValueOrDefault(buffs[i].School), levels);
        }
    }

    private void RefreshEventBuff(UIEchelonInfo team)
    {
        var events = DataManager.Need<EventContentData>();
        // The bonuses are summed over the occupants of all positions, front and support alike.
        // Outside an event stage, or in an event without character bonuses, the array is empty and
        // the button hides.
        var bonuses = EventStage is { } stage && events.HasCharacterBonus(stage.EventContentId)
            ? EventContentService.SumBonuses(stage, team.AllPositions.Select(static position => position.Occupant).OfType<CharacterObject>()
                .Select(static student => student.UniqueId)).ToArray() : [];
        EventBuffButton.SceneObject.SetActive(bonuses.Length > 0);
        // A student is picked out as soon as her best bonus in this stage has a share above zero.
        if (EventStage is { } played)
            team.SetSelectBuffCharacter(who => EventContentService.BestBonusOf(played, who.UniqueId).Share > 0);
        // Bonuses may be listed with a value of 0. The button is then shown, but in its unlit
        // state.
        var isOn = Array.Exists(bonuses, static bonus => bonus.Value.RawValue > 0);
        EventBuffOnRoot.SetActive(isOn);
        EventBuffOffRoot.SetActive(!isOn);
        for (var i = 0; i < EventBuffSlots.Length; i++)
        {
            EventBuffSlots[i].SceneObject.SetActive(i < bonuses.Length);
            if (i < bonuses.Length)
                EventBuffSlots[i].SetData(bonuses[i].Key, bonuses[i].Value.RawValue);
        }
    }

    private void OnClickGroupBuff()
    {
        // Opens nothing when the stage has no levels to explain, or when no school buff applies to
        // the team.
        if (EchelonInfo is UIEchelonInfo team && team.GetGroupBuffAppliedStudents(false) is Dictionary<School, int> students
            && SkillService.GetWeekDungeonGroupBuffs(team.StageId) is { Count: > 0 } buffs)
            UIManager.Instance.OpenAsync<UIGroupBuffPopup>(popup => popup.SetFormationTab(team.StageId, buffs, students));
    }

    /// <summary>A school, and how much its members in this team give.</summary>
    public sealed class GroupBuffSlot : Behaviour
    {
        [Bind] public Picture OnTexture = null!;
        [Bind] public Label OnLabel = null!;

        public void SetData(WeekDungeonGroupBuffExcel buff, int count, IEnumerable<GroupBuffDescription> levels)
        {
            UIService.LoadSchoolIcon(buff.School, OnTexture);
            OnTexture.Color = count > 0 ? Color.White : Color.White with { A = 0.4f };
            // Each school has levels of its own.
            OnLabel.Text = count > 0 && levels.FirstOrDefault(level => level.OriginBuffId == buff.WeekDungeonBuffId
                && level.StudentCount == count) is { StudentCount: > 0 } reached
                ? $"+{reached.Amount.RawValue / 100}%" : "-";
        }
    }

    /// <summary>A coin, and how much more of it the team brings.</summary>
    public sealed class EventBuffSlot : Behaviour
    {
        [Bind] public Sprite OnSprite = null!;
        [Bind] public Label OnLabel = null!;

        public void SetData(long itemId, long share)
        {
            UIService.SetItemSprite(OnSprite, itemId);
            OnSprite.Color = share > 0 ? Color.White : Color.White with { A = 0.4f };
            OnLabel.Text = share > 0 ? UIEventBuffSelectPopup.Percent(share) : "-";
        }
    }
}
