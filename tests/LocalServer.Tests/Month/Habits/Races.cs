/*
 * Uses up the tickets of the current time attack season. UseTickets asks for the lobby, runs a
 * real race if sweeping isn't possible yet, and then sweeps if it has become so. Race opens a room
 * and sends up to three teams into it, each at a difficulty that suits its level and size.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>The race against the clock: three teams for real, the other tickets swept.</summary>
internal sealed class Races : Habit
{
    private const int Teams = 3;

    public override OpenConditionContent Content => OpenConditionContent.TimeAttackDungeon;

    private static TimeAttackDungeonData Rows => DataManager.Need<TimeAttackDungeonData>();

    public override void UseTickets()
    {
        Player.Do<TimeAttackDungeonLobbyNetworkTask>();
        if (!Account.TimeAttackObject.IsTicketAvailable
            || Rows.GetCurrentSeasonInfo(Player.Clock) is not TimeAttackDungeonSeasonInfo season)
            return;
        if (!Account.TimeAttackObject.CanSweep())
        {
            if (!Player.HasTime)
                return;
            Race(season);
        }
        // Asked again, because the race may have changed it. The sweep takes the whole ticket
        // balance at once.
        if (Account.TimeAttackObject.CanSweep())
            Player.Do<TimeAttackDungeonSweepNetworkTask>(static task =>
                task.Count = Account.GetCurrentCurrency(CurrencyTypes.TimeAttackDungeonTicket));
    }

    private void Race(TimeAttackDungeonSeasonInfo season)
    {
        Player.Do<TimeAttackDungeonCreateBattleNetworkTask>();
        var room = Account.TimeAttackObject.GetOpenedRoom()!;
        // Grows team by team and is handed to SaveTeam for the next one; an empty team ends the
        // race early.
        var sent = new List<CharacterObject>();
        for (var number = 1; number <= Teams; number++)
        {
            var team = Player.SaveTeam(EchelonType.TimeAttack, number, sent);
            if (team.Count == 0)
                break;
            // Difficulty takes the highest recommended level this team can bear: six members
            // averaging level 60 allow 60, three of them only 30. Difficulty 1 is allowed to any
            // team.
            sent.AddRange(team);
            Fight(room, number, Difficulty(season, team));
        }
        // A room still open after the last team is given up.
        if (Account.TimeAttackObject.GetOpenedRoom() != null)
            Player.Do<TimeAttackDungeonGiveUpNetworkTask>(task => task.RoomId = room.RoomId);
    }

    /// <summary>The second and third team are weaker.</summary>
    private static TimeAttackDungeonGeasInfo Difficulty(TimeAttackDungeonSeasonInfo season, List<CharacterObject> team) =>
        season.DifficultyGeasIds.Select(static id => Rows.TryGetTimeAttackDungeonGeasInfo(id, out var geas) ? geas : null)
            .OfType<TimeAttackDungeonGeasInfo>().OrderBy(static geas => geas.RecommandLevel)
            .Last(geas => geas.Difficulty <= 1 || geas.RecommandLevel <= team.Average(static one => one.Level) * team.Count / 6);

    private void Fight(TimeAttackDungeonRoomDB room, int number, TimeAttackDungeonGeasInfo geas)
    {
        // Entering comes before the fight and the result after it, with the number under which the
        // team was saved.
        Player.Ask<TimeAttackDungeonEnterBattleRequest, TimeAttackDungeonEnterBattleResponse>(new() { RoomId = room.RoomId });
        var summary = Player.Fight(BattleSettingFactory.CreateTimeAttackSetting(room, geas.Id, 0, number, null, null));
        Player.Do<TimeAttackDungeonEndBattleNetworkTask>(task =>
        {
            task.RoomId = room.RoomId;
            task.EchelonId = number;
            task.Summary = summary;
        });
    }
}
