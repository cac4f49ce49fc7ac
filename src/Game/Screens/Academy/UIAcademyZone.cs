/*
 * Draws the zones of a school map and reports which one the player picks. UIAcademyZone.Refresh
 * reads the state from AcademyZones, sets the lock and hands each visitor to a balloon. Clicks on
 * a room or a balloon open nothing themselves but send SelectAcademyZoneMessage. ShowUnlock plays
 * the lock's clip once for a newly reached zone and then calls Refresh again.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>A drawn place with its zones.</summary>
public sealed class UIAcademyMap : Behaviour
{
    /// <summary>Shown once a day.</summary>
    [Bind] public ClipPlayer intro = null!;

    /// <summary>
    /// Searched anew at each call, inactive zones included, so a caller that needs the list often
    /// should keep it.
    /// </summary>
    public List<UIAcademyZone> Zones => GetComponentsInChildren<UIAcademyZone>(includeInactive: true);
}

/// <summary>A room of a map: closed, or with balloons for the students that are there today.</summary>
public sealed class UIAcademyZone : Behaviour
{
    public long zoneId;
    [Bind] public SceneObject Lock = null!;
    [Bind] public Label LockLabel = null!;
    [Bind] public ClipPlayer unlockAni = null!;
    [Bind] public UIAcademyZoneBalloon[] balloons = [];

    /// <summary>The whole room leads into it, as each of its balloons does.</summary>
    [Bind(Optional = true)] public ZorvButton? room;

    /// <summary>
    /// A click on the room carries 0 as the student, because no particular balloon was chosen.
    /// </summary>
    protected override void OnCreate() => room?.onClick.Add(() =>
        MessagingSystem.Instance.TriggerMessage(new SelectAcademyZoneMessage(zoneId, 0, false)));

    public long LocationRankForUnlock { get; private set; }

    public void Refresh()
    {
        if (AcademyZones.Find(zoneId) is not AcademyZoneState zone)
            return;
        LocationRankForUnlock = zone.UnlockRank;
        Lock.SetActive(!zone.IsOpen);
        LockLabel.Text = ScreenLooks.Localize("UI_Academy_Zone_Lock_Text", zone.UnlockRank);
        var visitors = zone.Visitors ?? [];
        // An empty room: one balloon still leads into the room.
        var empty = visitors.Count == 0 && balloons.Length > 0 ? Utility.Ran.Next(balloons.Length) : -1;
        for (var i = 0; i < balloons.Length; i++)
        {
            // With visitors, empty is -1 and matches no balloon. With none and three balloons, it
            // is 0, 1 or 2, and that one alone is shown with the way in. Each Refresh may pick
            // another one.
            balloons[i].SceneObject.SetActive(i < visitors.Count || i == empty);
            if (i < visitors.Count)
                balloons[i].SetCharacter(zoneId, visitors[i].UniqueId);
            else if (i == empty)
                balloons[i].SetIcon(zoneId);
        }
    }

    /// <summary>The first time that it is seen open, its lock falls off.</summary>
    public void ShowUnlock()
    {
        if (AcademyZones.Find(zoneId) is not { IsReached: true, WasShown: false })
            return;
        // Marked before the clip starts, so a second call during the animation finds WasShown set
        // and does not start it again.
        AcademyZones.MarkShown(zoneId);
        StartRoutine(CoUnlock());
    }

    private IEnumerator CoUnlock()
    {
        yield return WaitEndOfFrame.Instance;
        SoundManager.Instance.PlayUISound("ROOM_OPENED");
        yield return Utility.PlayAnimationYield(unlockAni, unlockAni.Clips[0].Name, false, null);
        // Refresh sets the lock from the zone's state, and the clip is then put back to its first
        // frame. Both happen without a yield between them.
        Refresh();
        Utility.SampleAnimation(unlockAni, unlockAni.Clips[0].Name, 0);
    }
}

/// <summary>Over a room: a student that is there, or the way in.</summary>
public sealed class UIAcademyZoneBalloon : Behaviour
{
    /// <summary>
    /// Stands for no student, so that SetCharacter finds no row and shows the plain balloon. It
    /// also travels in the click message as CharacterId, where the room's button sends 0.
    /// </summary>
    private const long Nobody = int.MinValue;

    [Bind] public SceneObject Normal = null!;
    [Bind] public SceneObject Student = null!;
    [Bind] public SceneObject BG_Owned = null!;
    [Bind] public SceneObject BG_NotOwned = null!;
    [Bind] public SceneObject Icon_Favor = null!;
    [Bind] public SceneObject Icon_Clear = null!;
    [Bind] public SceneObject Icon_Normal = null!;
    [Bind] public SceneObject Dim = null!;
    [Bind] public SceneObject Lock = null!;
    [Bind] public Picture portrait = null!;
    [Bind] public Tween tween = null!;
    [Bind] public ZorvButton button = null!;

    public long ZoneId { get; private set; }

    public long CharacterId { get; private set; }

    protected override void OnCreate() => button.onClick.Add(() =>
        MessagingSystem.Instance.TriggerMessage(new SelectAcademyZoneMessage(ZoneId, CharacterId, false)));

    public void SetIcon(long zoneId) => SetCharacter(zoneId, Nobody);

    public void SetCharacter(long zoneId, long characterId)
    {
        ZoneId = zoneId;
        CharacterId = characterId;
        var hasStudent = DataManager.Need<CharacterData>().TryGetCharacterData(characterId, out var row);
        Normal.SetActive(!hasStudent);
        Student.SetActive(hasStudent);
        if (hasStudent)
            UIService.SetCharacterParcelTexture(portrait, row.TextureDir, true);
        // Without a student this is false, so the background for students not owned is switched on
        // and the heart and clear icons stay off.
        var isOwn = hasStudent && ZorvAccount.Instance.CharacterInventory.HasObjectWithSameUniqueId(characterId);
        BG_Owned.SetActive(isOwn);
        BG_NotOwned.SetActive(!isOwn);
        // A zone that is not found counts as closed and not attendable, which gives the balloon
        // its lock and its dimming.
        var (isOpen, canAttend) = AcademyZones.Find(zoneId) is AcademyZoneState zone ? (zone.IsOpen, zone.CanAttend) : (false, false);
        // An owned student in an open zone shows the heart while it can be attended and the clear
        // icon afterwards. In a closed zone she shows the heart together with the lock, and never
        // the clear icon.
        Icon_Favor.SetActive(isOwn && (canAttend || !isOpen));
        Icon_Clear.SetActive(isOpen && isOwn && !canAttend);
        Dim.SetActive(!canAttend);
        Icon_Normal.SetActive(canAttend && isOpen);
        tween.Enabled = canAttend && isOpen;
        Lock.SetActive(!isOpen);
    }
}
