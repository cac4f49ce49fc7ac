namespace Zorv.Screens;

// What other code asks of screens that come later. The builder of one takes its lines out of here; the compiler then compares the two.

public abstract class UICafe : UIBase
{
    public abstract void SetCameraBySaveData();
}

public abstract class UICafeRankUpResult : UIBase;

public abstract class UICafeStudentInvitePopup : UIBase
{
    public abstract void OnSummonResponse(WebAPIErrorCode errorCode);
}
