/*
 * Lists the places of the academy and plays the unlocking of those that have opened but were not
 * yet shown. Each opening of the screen rebuilds the list, and RefreshList queues the ids of such
 * places for ShowOpen to work off one by one. What was shown is kept in the client's save data,
 * not in the account. A click on a unit only sends a message with its place's id, which the lobby
 * answers by opening UIAcademyLocation with that id.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>The places where students spend their day. One that has opened since the last visit opens before the player's eyes.</summary>
public sealed class UIAcademyLobby : UIBase
{
    [Bind] public ScrollView scrollView = null!;
    [Bind] public Grid grid = null!;
    [Bind] public UIAcademyLocationUnit LocationUnitPrefab = null!;
    [Bind] public SpineChatDialogContainer spineChatDialogContainer = null!;
    [Bind] public UIAcademyOperationInfo operationInfo = null!;
    public string defaultOpenAniName = "UIAni_School_Lobby";
    public string backOpenAniName = "UIAni_School_Lobby_Short";

    private readonly List<UIAcademyLocationUnit> units = [];
    private readonly Queue<long> unlockList = [];

    private static OpenedAcademyLocations Shown => ClientSaveDataRepository.Instance.Get<OpenedAcademyLocations>();

    protected override void OnCreate()
    {
        base.OnCreate();
        // Serves as the template for the clones and isn't shown itself; RefreshList switches each
        // clone on or off.
        LocationUnitPrefab.SceneObject.SetActive(false);
        this.Hear<SelectAcademyLocationMessage>(message =>
            UIManager.Instance.OpenAsync<UIAcademyLocation>(screen => screen.SetData(message.LocationId)));
    }

    public override IEnumerator Co_Loading()
    {
        yield return new Answer(spineChatDialogContainer.InitSpine);
        yield return base.Co_Loading();
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        UIManager.Instance.RecordLogEnterUI(Name);
        // Must run before the count is checked, because it is what fills unlockList.
        RefreshList();
        spineChatDialogContainer.OnOpened();
        if (unlockList.Count > 0)
            StartRoutine(ShowOpen());
        // When the place's screen is still loaded, its map is destroyed here, and a load that is
        // still running is made void.
        if (UIManager.Instance.IsLoaded(nameof(UIAcademyLocation)))
            UIManager.Instance.Get<UIAcademyLocation>()!.Clean();
    }

    public override IEnumerator CoOpenAnimation(bool close, Action? endAction, bool isBack)
    {
        // The clip is exchanged before the base plays it; coming back gets the short one. Closing
        // leaves the clip as it is.
        if (!close && ChangeUIAni is ClipPlayer player)
            player.Clip = player[isBack ? backOpenAniName : defaultOpenAniName]?.Clip;
        return base.CoOpenAnimation(close, endAction, isBack);
    }

    /// <summary>
    /// Units are reused and their number only grows. With 7 units and 5 places, the units at index
    /// 5 and 6 are switched off.
    /// </summary>
    public void RefreshList()
    {
        // A queue that was not worked off last time would otherwise hold the same places twice,
        // since they still count as unseen.
        unlockList.Clear();
        var characters = DataManager.Need<CharacterData>();
        var owned = ZorvAccount.Instance.CharacterInventory.GetCharacterDBs().ToList();
        var places = DataManager.Need<AcademyData>().LocationData.ToList();
        while (units.Count < places.Count)
            units.Add(Utility.InstanceWithTemplate(LocationUnitPrefab, grid.Transform));
        for (var i = 0; i < units.Count; i++)
        {
            units[i].SceneObject.SetActive(i < places.Count);
            if (i >= places.Count)
                continue;
            var isOpened = AcademyService.IsLocationOpened(places[i], characters, owned);
            var wasSeen = Shown.Contains(places[i].Id);
            // A place that has opened but wasn't seen is first drawn locked, so that ShowOpen has
            // something to unlock.
            units[i].SetData(places[i], isOpened && wasSeen);
            if (isOpened && !wasSeen)
                unlockList.Enqueue(places[i].Id);
        }
        // Comes after the loop, when it is settled which units are active.
        grid.Reposition();
        scrollView.ResetPosition();
    }

    private IEnumerator ShowOpen()
    {
        // One clip length serves as the wait before the first unlocking and after each one, so
        // that two don't overlap.
        var pause = LocationUnitPrefab.GetUnlockTime();
        yield return new WaitRealSeconds(pause);
        while (unlockList.TryDequeue(out var id))
        {
            // Saved first: it is shown once, also when the player leaves in the middle.
            Shown.AddOpened(id);
            // Without a unit for the id, the place still counts as shown, and the routine goes on
            // after the pause.
            if (units.Find(unit => unit.LocationId == id) is UIAcademyLocationUnit opened)
            {
                // The unit's box is measured relative to the scroll view, and the offset brings it
                // into the visible part before its animation starts.
                var way = scrollView.Panel.ConstrainOffset(Widget.BoxOf(opened.Transform, scrollView.Transform));
                scrollView.MoveRelative(new Vector3(way, 0));
                opened.ShowUnlockAni();
            }
            yield return new WaitRealSeconds(pause);
        }
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        SampleAcademy.Fill();
        // Marks the first two places as seen; others that are open play their unlocking in the
        // sample.
        foreach (var place in DataManager.Need<AcademyData>().LocationData.Take(2))
            if (!Shown.Contains(place.Id))
                Shown.AddOpened(place.Id);
    }
}

/// <summary>One place: how far it has come, or which student one has to meet before it opens.</summary>
public sealed class UIAcademyLocationUnit : Behaviour
{
    [Bind] public SceneObject locked = null!;
    [Bind] public Label locationName = null!;
    [Bind] public ZorvButton button = null!;
    [Bind] public Picture texture = null!;
    [Bind] public Label rankLabel = null!;
    [Bind] public UIAcademyLocationOpenCondition[] conditions = [];
    [Bind] public UISmallParcelCard parcelCard = null!;
    [Bind] public ClipPlayer unlockAni = null!;

    /// <summary>
    /// Set by SetData. The lobby finds the unit to unlock by it, and a click sends it.
    /// </summary>
    public long LocationId { get; private set; }

    /// <summary>Set as soon as it begins to open.</summary>
    public bool IsOpen { get; private set; }

    protected override void OnCreate() => button.onClick.Add(OnClickButton);

    public void SetData(AcademyLocationData location, bool isOpen)
    {
        LocationId = location.Id;
        // Flag and collider change together, so a locked place takes no click.
        IsOpen = button.isColliderEnabled = isOpen;
        // The unit may be reused after its unlocking has run or while it runs, so the clip is
        // stopped and set back to time 0 before the lock is drawn.
        unlockAni.Stop();
        Utility.SampleAnimation(unlockAni, unlockAni.Clips[0].Name, 0);
        locked.SetActive(!isOpen);
        ShowConditions(location);
        locationName.Text = DataManager.Need<LocalizeEtcData>().GetName(location.LocalizeEtcId);
        texture.SetTexture(location.IconImagePath, "");
        rankLabel.Text = ScreenLooks.Localize("UI_Academy_Location_Rank", ZorvAccount.Instance.AcademyInfo.GetLocationRank(location.Id));
        parcelCard.SceneObject.SetActive(location.RewardParcel != null);
        if (location.RewardParcel is ParcelInfo reward)
            parcelCard.Init(reward, RewardTag.Default);
    }

    /// <summary>
    /// Fills the rows from the front and counts them in shown. Conditions without a school, or
    /// whose school has no students, use up no row.
    /// </summary>
    private void ShowConditions(AcademyLocationData location)
    {
        var characters = DataManager.Need<CharacterData>();
        var shown = 0;
        foreach (var (school, count) in location.OpenConditions)
        {
            // The check against the length keeps conditions[shown++] within the array; conditions
            // beyond the last row aren't displayed.
            if (school == School.None || shown >= conditions.Length
                || characters.GetCharacterUniqueIdsBySchool(school) is not { } students || !students.Any())
                continue;
            // If the account has 3 of a school's 12 students and the condition asks for 5, the row
            // reads (3/5).
            var row = conditions[shown++];
            row.SceneObject.SetActive(true);
            row.SetData(ScreenLooks.Localize("UI_Academy_Location_Lock_Text", UIService.GetSchoolNameInCollection(school)),
                students.Count(ZorvAccount.Instance.CharacterInventory.HasObjectWithSameUniqueId), count);
        }
        // Rows left over from a place with more conditions would otherwise stay visible.
        foreach (var row in conditions.Skip(shown))
            row.SceneObject.SetActive(false);
    }

    /// <summary>
    /// The lobby asks the template for this, not a clone, so it must not depend on SetData.
    /// </summary>
    public float GetUnlockTime() => unlockAni.Clips[0].Length;

    public void ShowUnlockAni()
    {
        // The place can be clicked from the first moment of the animation, while the lock itself
        // goes only when the clip has ended.
        IsOpen = button.isColliderEnabled = true;
        StartRoutine(Utility.Play(unlockAni, unlockAni.Clips[0].Name, false, () => locked.SetActive(false)));
    }

    private void OnClickButton() => MessagingSystem.Instance.TriggerMessage(new SelectAcademyLocationMessage(LocationId));
}

/// <summary>How many students of a school the player knows, of how many.</summary>
public sealed class UIAcademyLocationOpenCondition : Behaviour
{
    [Bind] public SceneObject Lock = null!;
    [Bind] public SceneObject Open = null!;
    [Bind] public Label Label_Condition = null!;
    [Bind] public Label Label_Count = null!;

    public void SetData(string conditionText, int currentCount, long requiredCount)
    {
        Label_Condition.Text = conditionText;
        Label_Count.Text = $"({currentCount}/{requiredCount})";
        // Exactly one of the two is active. Reaching the number is enough: 5 of 5 shows Open, 4 of
        // 5 shows Lock.
        Lock.SetActive(currentCount < requiredCount);
        Open.SetActive(currentCount >= requiredCount);
    }
}
