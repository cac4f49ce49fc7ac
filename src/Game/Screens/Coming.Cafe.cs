namespace Zorv.Screens;

// What others ask of screens that come later. The class that arrives takes the place of its lines here; the compiler then compares the two.

public abstract class UICafe : UIBase
{
    public abstract void SetCameraBySaveData();
}

public abstract class UICafeRankUpResult : UIBase;

public abstract class UICafeStudentInvitePopup : UIBase
{
    public abstract void OnSummonResponse(WebAPIErrorCode errorCode);
}
