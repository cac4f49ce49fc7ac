/*
 * Adds the opponent's team to the team editor: SetOpponent passes the opponent's record to a
 * panel, which draws the characters, then the map with the rank.
 */
namespace Zorv.Screens;

/// <summary>The editor of a team, with the opponent's before one's eyes.</summary>
public sealed class UIPopup_Arena_CharEdit : UIPopup_Formation_CharEdit
{
    [Bind] public UIPopup_Arena_CharEdit_OpponentSetting opponentSetting = null!;

    public void SetOpponent(ArenaUserDB opponentUserDB) => opponentSetting.SetData(opponentUserDB);

    public override void Sample()
    {
        base.Sample();
        // Takes the first opponent, so the sample data must hold at least one.
        SetOpponent(ArenaSamples.Fill().OpponentUserDBs![0]);
    }
}

public sealed class UIPopup_Arena_CharEdit_OpponentSetting : Behaviour
{
    [Bind] public UIArenaSetting arenaSetting = null!;

    public void SetData(ArenaUserDB opponentUserDB)
    {
        arenaSetting.SetCharacters(opponentUserDB, true);
        arenaSetting.SetMap(opponentUserDB.TeamSettingDB.MapId, true, opponentUserDB.Rank);
    }
}
