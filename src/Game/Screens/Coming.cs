/*
 * Gives callers of the academy, clan and conquest screens fixed signatures to compile against. The
 * classes are abstract and hold neither bodies nor state, so a concrete class has to supply each
 * member before such a screen can be opened. A nullable parameter marks what a caller may leave
 * out, and an implementation has to cope with null there.
 */
namespace Zorv.Screens;

// What other code asks of screens that come later. The builder of one takes its lines out of here; the compiler then compares the two.

public abstract class UIAcademyScheduleProgress : UIBase
{
    /// <summary>
    /// `finished` may be null, so it has to be tested before it is invoked.
    /// </summary>
    public abstract void SetData(AcademyScheduleData schedule, Action? finished);

    public abstract void OnSuccess();
}

public abstract class UIAcademyLocationRankUp : UIBase
{
    public abstract void SetData(long locationId, long rank, bool hasUnlockedZone, Action? closed);
}

public abstract class UIAcademyScheduleResult : UIBase
{
    /// <summary>
    /// A null `repeatCount` is distinct from 0; `rewards` has to be a list, though it may be empty.
    /// </summary>
    public abstract void SetData(string zoneName, List<VisitingCharacterDB>? visitors, List<ParcelInfo> rewards,
        List<ParcelInfo>? extraRewards, long? repeatCount, Action? closed);
}

public abstract class UIAcademyLocation : UIBase
{
    public abstract void SetData(long locationId);

    public abstract void RefreshLocationInfo();

    public abstract void PlayLocationAnimation(bool play);
}

public abstract class UIClanLobby : UIBase
{
    /// <summary>
    /// Both arguments may be null, so the screen can't count on clan data at its start.
    /// </summary>
    public abstract void Initialize(ClanDB? clan, List<ClanMemberDB>? members);

    public abstract void SetMemberInfo(ClanDB? clan);

    public abstract void SetClanMemberList(List<ClanMemberDB>? members);

    public abstract void RefreshClanLobbyTab();

    public abstract void RefreshClanInfo(ClanDB? clan);

    public abstract void ClanAttendanceRewardPopupOpenCheck();

    public abstract void RefreshJoinManagement(ClanDB? clan);

    public abstract void ClanChattingNetworkException();
}

public abstract class UIClanSearchList : UIBase
{
    public abstract void Initialize(List<ClanDB>? clans);
}

public abstract class UIConquest : UIBase
{
    public abstract long ConquestEventContentId { get; }

    public abstract StageDifficulty CurrentStageDifficulty { get; }

    public abstract bool IsMainStory { get; }

    public abstract void Initialize(EventContentSeasonInfo season);

    public abstract void RefreshConquestUI();

    public abstract void DeleteConquestObjectVisual(long objectId);

    public abstract void RefreshConquestState(Action? finished);
}
