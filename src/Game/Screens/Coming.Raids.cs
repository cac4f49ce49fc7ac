namespace Zorv.Screens;

// What others ask of screens that come later. The class that arrives takes the place of its lines here; the compiler then compares the two.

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
