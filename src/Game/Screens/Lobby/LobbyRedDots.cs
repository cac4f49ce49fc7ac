/*
 * Decides which badge, if any, stands on each way out of the lobby. The base class runs the
 * sequence: appearing calls SetRedDot, which asks the subclass's Find for a sign and turns it into
 * a visible sprite or none. Subclasses supply the rule, and those whose state changes while the
 * lobby is open also call SetRedDot again, on a message or on a timer. Where a rule knows both
 * colours, red is tested first and wins.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>
/// A badge on a way out of the lobby. It asks its rule each time that it appears. None calls to a screen that isn't there yet.
/// </summary>
public abstract class LobbyRedDot : Behaviour
{
    /// <summary>Red when something is to be claimed or ended, yellow for what is new or can be spent.</summary>
    protected enum Sign
    {
        None,
        Yellow,
        Red,
    }

    [Bind] public Sprite redDot = null!;

    protected static ZorvAccount Account => ZorvAccount.Instance;

    protected override void OnEnable() => SetRedDot();

    public void SetRedDot()
    {
        // Find is skipped until the character table and the saved client options are there, so
        // rules can be written without checking for them. Until then no badge is shown.
        var sign = DataManager.Get<CharacterData>() == null || !ClientSaveDataRepository.Instance.Contains<ClientOption>() ? Sign.None
            : Find();
        redDot.SceneObject.SetActive(sign != Sign.None);
        // The sprite is left alone when the badge is hidden; it is chosen anew before the badge is
        // seen again.
        if (sign != Sign.None)
            redDot.SpriteName = RedDotService.GetRedDotSpriteName(sign == Sign.Red);
    }

    protected abstract Sign Find();

    protected static Sign RedIf(bool isOn) => isOn ? Sign.Red : Sign.None;

    protected static Sign YellowIf(bool isOn) => isOn ? Sign.Yellow : Sign.None;
}

public sealed class UIAcademyRedDot : LobbyRedDot
{
    protected override Sign Find() =>
        YellowIf(UIManager.IsBuilt(nameof(UIAcademyLobby)) && RedDotService.AnyCurrency(CurrencyTypes.AcademyTicket));
}

/// <summary>What the cafe earns grows while the lobby stays open.</summary>
public sealed class UICafeReddot : LobbyRedDot
{
    /// <summary>
    /// Replaces the base's single check: the routine checks at once on its first pass and then
    /// every 60 real seconds.
    /// </summary>
    protected override void OnEnable() => StartRoutine(CoSetReddot());

    private IEnumerator CoSetReddot()
    {
        while (true)
        {
            SetRedDot();
            yield return new WaitRealSeconds(60);
        }
    }

    /// <summary>
    /// An unbuilt cafe ends the matter before either rule is asked. Otherwise earnings give red,
    /// and only without them is the yellow rule tried.
    /// </summary>
    protected override Sign Find() => !UIManager.IsBuilt(nameof(UICafe)) ? Sign.None
        : RedDotService.CanCafeCurrencyRedDot() ? Sign.Red : YellowIf(RedDotService.IsLobbyCafeReddotOn());
}

public sealed class UICharacterRedDot : LobbyRedDot
{
    protected override Sign Find() => YellowIf(RedDotService.IsLobbyCharacterRedDotOn());
}

public sealed class UIClanRedDot : LobbyRedDot
{
    /// <summary>
    /// The answer may arrive while the badge is hidden, so it listens then too.
    /// </summary>
    protected override void OnCreate() => this.Hear<ClanCheckResponseMessage>(_ => SetRedDot(), evenHidden: true);

    protected override Sign Find() =>
        Account.ClanInfoObject.MyClanAttendanceRewardRedDot ? Sign.Red
        : Account.ClanInfoObject.MyClanApplicantRedDot ? Sign.Yellow : Sign.None;
}

public sealed class UICraftRedDot : LobbyRedDot
{
    /// <summary>
    /// New shifting crafts are looked for only when nothing is red, and the first one found is
    /// enough.
    /// </summary>
    protected override Sign Find() =>
        RedDotService.IsLobbyCraftRedDotOn() ? Sign.Red : RedDotService.NewShiftingCrafts().Any() ? Sign.Yellow : Sign.None;
}

public sealed class UIEquipmentRedDot : LobbyRedDot
{
    protected override Sign Find() => RedIf(RedDotService.IsLobbyEquipmentRedDotOn());
}

public sealed class UITSSRedDot : LobbyRedDot
{
    protected override Sign Find() => YellowIf(RedDotService.IsLobbyTSSRedDotOn());
}

/// <summary>
/// Gathers many game modes in one badge, so a single mode with something red outweighs yellow in
/// all others. If the arena is yellow and the raid red, the badge is red. A new mode belongs in
/// both conditions if it has both signs.
/// </summary>
public sealed class UIWorkRedDot : LobbyRedDot
{
    protected override void OnCreate() => this.Hear<CurrencyUpdateMessage>(_ => SetRedDot(), evenHidden: true);

    protected override Sign Find()
    {
        if (Account.CampaignInfo.ShowRedDot || Account.ArenaObject.ShowRedDot || Account.RaidObject.ShowRedDot()
            || RedDotService.ShowTimeAttackRedDot() || Account.Mission.ShowGuideMissionArchiveRedDot()
            || Account.EliminateRaidObject.ShowRedDot())
            return Sign.Red;
        return Account.ArenaObject.ShowYellowDot || Account.RaidObject.ShowYellowDot() || RedDotService.ShowTimeAttackYellowDot()
            || RedDotService.ShowStoryYellowDot() || RedDotService.ShowChaserYellowDot()
            || RedDotService.ShowSchooldungeonYellowDot() || RedDotService.ShowCampaignAllExtraStagesYellowDot()
            || Account.EliminateRaidObject.ShowYellowDot() ? Sign.Yellow : Sign.None;
    }
}
