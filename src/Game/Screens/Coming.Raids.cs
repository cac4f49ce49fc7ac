namespace Zorv.Screens;

// What other code asks of screens that come later. The builder of one takes its lines out of here; the compiler then compares the two.

public abstract class UIRaidLobby : UIBase
{
    public abstract void OpenNewRanking();

    public abstract void RefreshRanking();

    public abstract void RefreshList();
}

public abstract class UIEliminateRaidLobby : UIBase
{
    public abstract void OpenNewRanking();

    public abstract void RefreshByRoomEnd();
}

public abstract class UIPopup_RaidEnter : UIBase;

public abstract class UIWorldRaidLobby : UIBase
{
    public abstract void Initialize(WorldRaidSeasonInfo seasonInfo);
}
