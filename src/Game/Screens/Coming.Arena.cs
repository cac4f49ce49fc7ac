namespace Zorv.Screens;

// What other code asks of screens that come later. The builder of one takes its lines out of here; the compiler then compares the two.

public abstract class UIArena : UIBase
{
    /// <summary>Opens again when the player comes back from the formation.</summary>
    public abstract UIBase? DefenseFormationPopup { get; set; }

    public abstract void Initialize(ArenaEnterLobbyResponse response);
}

public abstract class UIPopup_ArenaEntry : UIBase;

public abstract class UIPopup_ArenaSummary : UIBase
{
    public abstract void Initialize(Battle battle, bool playGauge);
}
