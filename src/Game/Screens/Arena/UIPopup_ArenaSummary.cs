/*
 * Compares what both teams did in one fight, from any of three sources: a damage report, a history
 * record or the battle just played. Each Initialize sorts the data into the player's side and the
 * other, works out one reference value for both, and gives each side to its own
 * UIArenaUserSummary. Sharing the reference keeps the bars of the two teams comparable. The three
 * SetData overloads differ in where the damage and the user's details come from and end in the
 * same Show.
 */
namespace Zorv.Screens;

/// <summary>What each member of both teams has done. The best one's bar stays a little below the top.</summary>
public sealed class UIPopup_ArenaSummary : UIBase
{
    [Bind] public UIArenaUserSummary playerSummary = null!, opponentSummary = null!;

    private static long Me => ZorvAccount.Instance.AccountInfo.AccountServerId;

    /// <summary>
    /// A tenth is added to the higher of the two, in whole numbers: 800 and 1000 give 1100. Below
    /// 10 the tenth is cut to 0, so a highest of 5 stays 5.
    /// </summary>
    private static long ReferenceFor(long first, long second) => Math.Max(first, second) is var highest ? highest + highest / 10 : 0;

    public void Initialize(ArenaDamageReportDB damageReportDB)
    {
        // A report that lacks one side becomes an empty table, so that side is still drawn, just
        // without damage.
        var mine = damageReportDB.MyDamageReport(Me) ?? [];
        var theirs = damageReportDB.OpponentDamageReport(Me) ?? [];
        // DefaultIfEmpty puts a 0 into an empty table; Max on an empty sequence of numbers would
        // throw.
        var reference = ReferenceFor(mine.Values.DefaultIfEmpty().Max(), theirs.Values.DefaultIfEmpty().Max());
        var isAttacker = damageReportDB.IsAttacker(Me);
        var isWinner = damageReportDB.IsWinner(Me);
        playerSummary.SetData(damageReportDB.MyArenaUserDB(Me), mine, reference, isAttacker, isWinner);
        // The other side's role and result are the opposites of the player's, so one side is shown
        // as the attacker and one as the winner.
        opponentSummary.SetData(damageReportDB.OpponentArenaUserDB(Me), theirs, reference, !isAttacker, !isWinner);
    }

    public void Initialize(ArenaHistoryDB historyInfo)
    {
        // A missing group is replaced by a new summary, so that Highest and SetData both have an
        // object to work on.
        var mine = historyInfo.MyGroupSummary(Me) ?? new();
        var theirs = historyInfo.OpponentGroupSummary(Me) ?? new();
        var reference = ReferenceFor(Highest(mine), Highest(theirs));
        var isAttacker = historyInfo.IsAttacker(Me);
        var isWinner = historyInfo.IsWinner(Me);
        playerSummary.SetData(historyInfo.MyArenaUserDB(Me), mine, reference, isAttacker, isWinner);
        opponentSummary.SetData(historyInfo.OpponentArenaUserDB(Me), theirs, reference, !isAttacker, !isWinner);
    }

    /// <summary>The fight that was just watched: the player is the attacker.</summary>
    public void Initialize(Battle battle, bool playGauge)
    {
        // No account id is used here: Group01 and the left team are taken as the player's side,
        // Group02 and the right team as the opponent's.
        var summary = battle.BattleSummary;
        var mine = summary.Group01Summary ?? new();
        var theirs = summary.Group02Summary ?? new();
        var reference = ReferenceFor(Highest(mine), Highest(theirs));
        Show(playerSummary, mine, battle.Setting.LeftTeam, isAttacker: true, GroupTag.Group01);
        Show(opponentSummary, theirs, battle.Setting.RightTeam, isAttacker: false, GroupTag.Group02);

        // The result is compared for each side on its own, not negated as in the other two. A
        // winner that is neither group would show both sides as losing. A missing team gives an
        // empty name, with 0 for level and character.
        void Show(UIArenaUserSummary side, GroupSummary group, TeamSetting? team, bool isAttacker, GroupTag tag) =>
            side.SetData(group, team?.TeamName ?? "", team?.ArenaSetting?.TeamLevel ?? 0, team?.ArenaSetting?.RepresentCharacterId ?? 0,
                reference, isAttacker, summary.Winner == tag, playGauge);
    }

    /// <summary>
    /// Only entities of the Character type count towards the reference.
    /// </summary>
    private static long Highest(GroupSummary group) => group.GetHighestDamageGiven(BattleEntityType.Character, true);

    public override void Sample()
    {
        ArenaSamples.Fill();
        Initialize(ArenaSamples.History()[0]);
    }
}

public sealed class UIArenaUserSummary : Behaviour
{
    [Bind] public UIBattleSummary uiBattleSummary = null!;
    [Bind] public UICharacterCard characterCard = null!;
    [Bind] public SceneObject winImage = null!, loseImage = null!, attackerImage = null!, defenderImage = null!;
    [Bind] public Label nameLabel = null!, levelLabel = null!;

    /// <summary>
    /// A side without a user is still drawn, with an empty name and 0 for level and character. The
    /// gauge isn't played for past fights; only the overload for a battle leaves that to its
    /// caller.
    /// </summary>
    public void SetData(ArenaUserDB? user, GroupSummary groupSummary, long damageRef, bool isAttacker, bool isWinner)
    {
        uiBattleSummary.Initialize(groupSummary, damageRef, false);
        Show(user?.UserName, user?.Level ?? 0, user?.RepresentCharacterUniqueId ?? 0, isAttacker, isWinner);
    }

    public void SetData(ArenaUserDB? user, Dictionary<long, long> damageReport, long damageRef, bool isAttacker, bool isWinner)
    {
        uiBattleSummary.Initialize(damageReport, damageRef, false);
        Show(user?.UserName, user?.Level ?? 0, user?.RepresentCharacterUniqueId ?? 0, isAttacker, isWinner);
    }

    /// <summary>
    /// A battle offers no user record, so name, level and character come in one by one.
    /// </summary>
    public void SetData(GroupSummary groupSummary, string userName, long userLevel, long representCharacterId, long damageRef,
        bool isAttacker, bool isWinner, bool playGauge)
    {
        uiBattleSummary.Initialize(groupSummary, damageRef, playGauge);
        Show(userName, userLevel, representCharacterId, isAttacker, isWinner);
    }

    private void Show(string? name, long level, long student, bool isAttacker, bool isWinner)
    {
        // Both images of each pair are set on every call, so nothing remains from a fight shown
        // before.
        winImage.SetActive(isWinner);
        loseImage.SetActive(!isWinner);
        attackerImage.SetActive(isAttacker);
        defenderImage.SetActive(!isAttacker);
        ArenaTexts.ShowPortrait(characterCard, student);
        nameLabel.Text = name ?? "";
        levelLabel.Text = ArenaTexts.Number(level);
    }
}
