/*
 * Cross-checks the character indexes that LoadDataFromTables builds, so those must be filled
 * before ValidateExcel runs. It walks the characters first and looks up the rows each one needs in
 * the other tables, then goes the other way and looks for stat and support rows whose character is
 * missing. Findings are handed to DataValidator; the return value is true whatever was found.
 */
namespace Zorv.Data;

public partial class CharacterData
{
    public override bool ValidateExcel()
    {
        foreach (var (id, row) in characterDic)
        {
            DataValidator.Validate_AddUniqueId(this, id);
            Has(statDic, id, "Character Stat CharacterId", "CharacterStatExcel");
            // Only students and vehicles are required to have a transcendence row; other entity
            // types may go without.
            if (row.TacticEntityType is TacticEntityType.Student or TacticEntityType.Vehicle)
                Has(transcendenceDic, id, "Transcendence Character Id", "CharacterTranscendenceExcel");
            if (row.SquadType == SquadType.TSS)
                DataValidator.ValidateCheckRelation(tacticalSupportSystemDic, id, "Tactical Support System Id");
            CheckBehaviour(row);
            if (IsReleaseStudent(row.ProductionStep, row.TacticEntityType))
                Has(characterProfileDic, id, "LocalizeCharProfile CharacterId", "LocalizeCharProfileExcel");
        }
        foreach (var id in statDic.Keys)
            DataValidator.ValidateCheckRelation(characterDic, id, "not found character define id when check CharacterStatExcel.UniqueId");
        foreach (var row in characterSkillDic.Values)
            if (row.IsFormConversion && row.LeaderSkillGroupIdLength + row.PassiveSkillGroupIdLength > 0)
                DataValidator.WriteErrorLog($"{row.CharacterId} : (IsFormConversion = TRUE) can not have passive skill and leader skill");
        foreach (var id in tacticalSupportSystemDic.Keys)
            DataValidator.ValidateCheckRelation(characterDic, id, "Tactical Support System Id");
        // Min and Max throw on an empty sequence, so an empty table is passed over.
        if (tacticSkipLevelDiff.Count > 0)
            CheckSkipRange(tacticSkipLevelDiff.Keys.Min(), tacticSkipLevelDiff.Keys.Max());
        return true;
    }

    private static void Has<T>(Dictionary<long, T> index, long id, string column, string table)
    {
        DataValidator.ValidateCheckRelation(index, id, column);
        if (!index.ContainsKey(id))
            DataValidator.WriteErrorLog($"not exists in {table}, Character Id key not found. key = {id}");
    }

    /// <summary>
    /// The branches exclude each other, so a row gets at most one message. An ExternalBTId of -1
    /// means none is set, which is an error only for a Boss; a set id must exist before the entity
    /// type is asked about.
    /// </summary>
    private void CheckBehaviour(CharacterExcel row)
    {
        if (row.ExternalBTId == -1)
        {
            if (row.TacticEntityType == TacticEntityType.Boss)
                DataValidator.WriteErrorLog($"캐릭터 id {row.Id} : Boss는 ExternalBTId 값이 있어야 합니다");
        }
        else if (!characterExternalBTDic.ContainsKey(row.ExternalBTId))
        {
            DataValidator.WriteErrorLog($"캐릭터 id {row.Id} : 입력한 ExternalBTId 값이 유효하지 않습니다");
        }
        else if (row.TacticEntityType == TacticEntityType.Student && !row.IsNPC)
        {
            DataValidator.WriteErrorLog($"캐릭터 id {row.Id} : NPC가 아닌 학생은 BT를 사용할 수 없습니다");
        }
        else if (row.TacticEntityType == TacticEntityType.Hallucination)
        {
            DataValidator.WriteErrorLog($"캐릭터 id {row.Id} : Hallucination 캐릭터는 BT를 사용할 수 없습니다");
        }
    }

    private void CheckSkipRange(int first, int last)
    {
        // The last key is known to exist, being the maximum, so the loop stops before it. With
        // keys -1, 0 and 2 it reports 1; with a single key it checks nothing.
        for (var difference = first; difference < last; difference++)
            if (!tacticSkipLevelDiff.ContainsKey(difference))
                DataValidator.WriteErrorLog($"TacticSkip table has empty value at {difference} in range {first} - {last}");
    }
}
