/*
 * Turns the places on the screen into a team record and saves it. SelectLeader and SetMulligan
 * change the places and then start SortPosition, which compares the shown team with the stored
 * one, saves it through Save if they differ, and then tells the listeners. Save leaves the sending
 * to EchelonSaving, which blanks the borrowed students for the server and puts them back into the
 * account's copy after an answer. CoMoveInto also takes the members out of other teams first.
 */
using System.Collections;

namespace Zorv.Screens;

public sealed partial class UIEchelonInfo
{
    /// <summary>The team as it stands on the screen, borrowed students included.</summary>
    private EchelonDB Shown()
    {
        var team = new EchelonDB(Account.AccountInfo.AccountServerId) { EchelonNumber = EchelonEntityId, EchelonType = EchelonType };
        // Empty places stay in the list as 0, so the index remains the slot: students 11 and 13 in
        // the first and third of four places give 11, 0, 13, 0.
        team.TryResetMain([.. Positions.Select(static position => position.Occupant?.ServerId ?? 0)]);
        team.TryResetSupport([.. SupportPositions.Select(static position => position.Occupant?.ServerId ?? 0)]);
        team.LeaderServerId = Array.Find(Positions, static position => position.Character is { IsLeader: true })?.Occupant?.ServerId ?? 0;
        // Mulligans are kept by unique id, unlike the slots and the leader, which use server ids.
        team.SkillCardMulliganCharacterIds = [.. AllPositions.Where(static position => position.IsMulligan)
            .Select(static position => position.Occupant).OfType<CharacterObject>().Select(static who => who.UniqueId)];
        return team;
    }

    /// <summary>The borrowed student, and where she stands; null when all are the player's own.</summary>
    public ClanAssistUseInfo? AssistUse =>
        AllPositions.FirstOrDefault(static position => position.Occupant?.AssistDB != null) is FormationPosition position
        ? new ClanAssistUseInfo(position.Occupant!.AssistDB!, position is TeamPosition ? 0 : 1, position.SlotIndex) : null;

    public bool IsChanged()
    {
        var stored = Stored;
        // The shown team takes over the stored entity id, so that this id can't make the two
        // differ.
        return !new EchelonObject(Shown()) { EchelonEntityId = stored.EchelonEntityId }.Equals(stored);
    }

    /// <summary>Runs on the screen manager, so that it ends even when this screen closes. A refused team leaves the screen again.</summary>
    public IEnumerator Save()
    {
        // Taken before the wait, so it holds the team as it was when the save began, even if the
        // view turns to another one meanwhile.
        var team = Shown();
        var save = new EchelonSaving(team);
        // A count and not a flag, because saves can overlap; UIFormationEdit leaves only when it
        // is 0 again.
        SavesRunning++;
        try
        {
            yield return UIManager.Instance.StartRoutine(save.CoSend(null, null));
        }
        finally
        {
            // In a finally block, so that a failed save can't leave the count raised and keep the
            // editor waiting for ever.
            SavesRunning--;
        }
        // After a refusal the stored team is loaded again, but only if this view still lives, is
        // active and shows the same team that was sent.
        if (!save.IsSaved && this != null && ActiveAndEnabled && (EchelonType, EchelonEntityId) == (team.EchelonType, team.EchelonNumber))
            yield return StartRoutine(InitEchelon(EchelonEntityId));
    }

    public IEnumerator SortPosition(Action? endAction)
    {
        var changed = IsChanged();
        if (changed)
            yield return UIManager.Instance.StartRoutine(Save());
        // The screen may have closed during the save; then neither the listeners nor endAction are
        // called.
        if (this == null)
            yield break;
        // `changed` says that the team differed before the save, not that the server accepted it.
        OnEchelonChanged?.Invoke(changed);
        endAction?.Invoke();
    }

    public void SelectLeader(long serverId)
    {
        foreach (var position in Positions)
        {
            // Each figure is set, so the former leader loses the role in the same pass. Empty
            // places only refresh their mark.
            if (position.Character is CharacterEchelon model)
                model.IsLeader = model.CharacterObject.ServerId == serverId;
            position.RefreshLeader();
        }
        UIManager.Instance.StartRoutine(SortPosition(null));
    }

    public void SetMulligan(IReadOnlyCollection<long> uniqueIds)
    {
        // The flags are rebuilt for all places, so students missing from the list lose theirs.
        foreach (var position in AllPositions)
            position.SetMulligan(position.Occupant is CharacterObject who && uniqueIds.Contains(who.UniqueId));
        UIManager.Instance.StartRoutine(SortPosition(null));
    }
}

/// <summary>
/// Saves one team. The server keeps no borrowed students: their slots are sent empty, and they take their places again
/// in the account's own copy once it has answered.
/// </summary>
public sealed class EchelonSaving(EchelonDB team)
{
    private static ZorvAccount Account => ZorvAccount.Instance;

    /// <summary>
    /// Stays false until CoSend has its answer, so read it only after that routine has ended.
    /// </summary>
    public bool IsSaved { get; private set; }

    /// <summary>Other teams of its kind in which somebody of it stands, the last first.</summary>
    public static IEnumerable<EchelonObject> OthersWith(EchelonDB team)
    {
        // The support vehicle is left out of the ids, so sharing one doesn't make two teams
        // overlap.
        var ids = team.AllCharacterWithoutTSSServerIds;
        // Teams without a record are skipped, which Without relies on when it copies other.DB.
        return Account.EchelonInfo[team.EchelonType].Where(other => other.DB != null && other.EchelonEntityId != team.EchelonNumber
            && other.AllCharacterServerIds.Exists(ids.Contains)).Reverse();
    }

    /// <summary>The account's own record stays as it is until the server agrees.</summary>
    private static EchelonDB Without(EchelonObject other, EchelonDB team)
    {
        var (taken, rest) = (team.AllCharacterWithoutTSSServerIds.ToHashSet(), new EchelonDB(other.DB!));
        // Taken members become 0 and the others keep their slots: 11, 12, 13, 0 without 12 becomes
        // 11, 0, 13, 0.
        rest.TryResetMain([.. other.MainServerId.Select(id => taken.Contains(id) ? 0 : id)]);
        rest.TryResetSupport([.. other.SupportServerId.Select(id => taken.Contains(id) ? 0 : id)]);
        // If the leader leaves or there was none, the first own student in front follows, 11 in
        // the example above. Borrowed ones are passed over, and with nobody left Find gives 0.
        if (taken.Contains(rest.LeaderServerId) || rest.LeaderServerId == 0)
            rest.LeaderServerId = rest.MainSlotServerIds.Find(static id => id != 0 && !IsBorrowed(id));
        if (taken.Contains(rest.TSSServerId))
            rest.TSSServerId = 0;
        // The mulligan list holds unique ids, so the taken server ids are translated first,
        // through the player's own students and then the borrowed ones.
        var gone = taken.Select(static id => Account.CharacterInventory.Find(id) ?? Account.ClanAssistInventory.FindAssist(id))
            .OfType<CharacterObject>().Select(static who => who.UniqueId).ToHashSet();
        rest.SkillCardMulliganCharacterIds.RemoveAll(gone.Contains);
        return rest;
    }

    /// <summary>Its members leave the other teams first; when one of those is refused, nothing more happens.</summary>
    public IEnumerator CoMoveInto(List<ClanAssistUseInfo>? uses, Func<ErrorPacket, bool>? onError)
    {
        // OthersWith is evaluated lazily over the account's teams, which the saves below can
        // change, so the list is fixed before the first one.
        foreach (var other in OthersWith(team).ToArray())
        {
            var saving = new EchelonSaving(Without(other, team));
            yield return UIManager.Instance.StartRoutine(saving.CoSend(null, null));
            // Teams saved before the refused one stay saved, and this team isn't sent.
            if (!saving.IsSaved)
                yield break;
        }
        yield return UIManager.Instance.StartRoutine(CoSend(uses, onError));
    }

    private static bool IsBorrowed(long id) => id != 0 && Account.ClanAssistInventory.FindAssist(id) != null;

    /// <summary>
    /// Borrowed ids become 0 in place, so that the remaining students keep their slots.
    /// </summary>
    private static List<long> OwnOnly(IEnumerable<long> ids) => [.. ids.Select(static id => IsBorrowed(id) ? 0 : id)];

    public IEnumerator CoSend(List<ClanAssistUseInfo>? uses, Func<ErrorPacket, bool>? onError)
    {
        // Works on a copy, because `team` still has to hold the borrowed ids when PutBorrowedBack
        // needs them.
        var sent = new EchelonDB(team);
        sent.TryResetMain(OwnOnly(team.MainSlotServerIds));
        sent.TryResetSupport(OwnOnly(team.SupportSlotServerIds));
        // Students whose slots are sent empty must not be named in the mulligan list either.
        var borrowed = team.AllCharacterWithoutTSSServerIds.Select(Account.ClanAssistInventory.FindAssist).OfType<CharacterObject>()
            .Select(static who => who.UniqueId).ToHashSet();
        sent.SkillCardMulliganCharacterIds.RemoveAll(borrowed.Contains);
        var task = NetworkTaskManager.Send<EchelonSaveNetworkTask>(task =>
        {
            // An empty list is sent as null, the same as no list.
            task.Request = new EchelonSaveRequest { EchelonDB = sent, AssistUseInfos = uses is { Count: > 0 } ? uses : null };
            if (onError != null)
                task.CustomWebAPIErrorAction.Add(onError);
        });
        yield return task;
        // A refused call ends like any other.
        IsSaved = task.IsAnswered;
        // Only after an answer, as the account's copy has to match what was saved; a refused team
        // leaves it untouched.
        if (IsSaved)
            PutBorrowedBack(Account.EchelonInfo.GetEchelon(team.EchelonType, team.EchelonNumber));
    }

    private void PutBorrowedBack(EchelonObject echelon)
    {
        Put(team.MainSlotServerIds, echelon.MainServerId, echelon.DB?.MainSlotServerIds);
        Put(team.SupportSlotServerIds, echelon.SupportServerId, echelon.DB?.SupportSlotServerIds);
        // The list was sent without the borrowed students, so it is replaced as a whole by the
        // team's full one.
        echelon.MulliganUniqueIds.Clear();
        echelon.MulliganUniqueIds.AddRange(team.SkillCardMulliganCharacterIds);

        static void Put(List<long> ids, long[] slots, List<long>? record)
        {
            // Only borrowed slots are written, the rest stay as they are. The slot array and the
            // record are both set so that they agree, and each must be at least as long as `ids`.
            for (var i = 0; i < ids.Count; i++)
                if (IsBorrowed(ids[i]))
                {
                    slots[i] = ids[i];
                    if (record != null)
                        record[i] = ids[i];
                }
        }
    }
}
