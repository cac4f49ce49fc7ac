/*
 * Joins a club if there is none, then looks over two lending slots for each of three kinds of
 * battle, filling the empty ones and renewing those whose student has stood long enough.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>Comes by her club each day, and changes the students that she lends once they have earned something.</summary>
internal sealed class Clubs : Habit
{
    private static readonly TimeSpan Stay = TimeSpan.FromHours(20);

    public override OpenConditionContent Content => OpenConditionContent.Clan;

    public override void TakeFree()
    {
        if (Player.Ask<ClanLobbyRequest, ClanLobbyResponse>(new())!.AccountClanDB == null)
            Player.Ask<ClanAutoJoinRequest, ClanAutoJoinResponse>(new());
        Player.Do<ClanMyAssistListNetworkTask>();
        var lent = Account.ClanInfoObject.MyClanAssistSlotDBs.ToList();
        // Students who are already lent stay out of the queue, so nobody is offered for two slots.
        var free = new Queue<CharacterObject>(Account.CharacterInventory.All.Where(who => !lent.Exists(slot => slot.CharacterDBId == who.ServerId)));
        foreach (var type in new[] { EchelonType.Raid, EchelonType.TimeAttack, EchelonType.EventContent })
            for (var number = 0; number < 2; number++)
            {
                var slot = lent.Find(slot => slot.EchelonType == type && slot.SlotNumber == number);
                // A slot set 19 hours ago is kept, one set 20 hours ago is renewed.
                if (slot != null && Player.Clock - slot.DeployDate < Stay)
                    continue;
                // An old slot lends its own student again; an empty one takes the next from the
                // queue, or 0 when nobody is left.
                var next = slot?.CharacterDBId ?? (free.TryDequeue(out var who) ? who.ServerId : 0);
                if (next != 0)
                    Lend(type, number, next);
            }
    }

    private void Lend(EchelonType type, int number, long student) => Player.Do<ClanSetAssistNetworkTask>(task =>
    {
        task.EchelonType = type;
        task.SlotNumber = number;
        task.CharacterDBId = student;
    });
}
