namespace Zorv.Screens;

// What other code asks of screens that come later. The builder of one takes its lines out of here; the compiler then compares the two.

public abstract class UIEventBuffSelectPopup : UIBase
{
    public abstract void Initialize(EventContentMainStageSaveDB saveDB, EventContentBuffGroupData data,
        Action<EventContentMainStageSaveDB> deBuffSelectBonusCheck);
}

public abstract class UIEventBuffInfo : UIBase
{
    public abstract void Initialize(EventContentMainStageSaveDB saveDB);
}
