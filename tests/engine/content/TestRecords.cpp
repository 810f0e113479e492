/*
 * Describes the test records and components by their fields, marks, hooks, property and methods; a
 * derived type names its base and lists nothing it inherits.
 */
#include "engine/content/TestRecords.h"

namespace TestGame {
DESCRIBE(Config, Record) { FIELDS(PrefabName, Position) }
DESCRIBE(NumberConfig, Config) { FIELDS(Kind_, Value, Fold, SubValue) }
DESCRIBE(MovableConfig, Config) { FIELDS(MovPosition) }
DESCRIBE(Token) { FIELDS(access, expires) }
DESCRIBE(Session) { FIELDS(user, token, seen, counts) }
DESCRIBE(Storage, Record)
{
    // The map itself carries only Private. The two lists below carry Saved and stand in for it:
    // one hook fills them, the other builds the map again.
    MARKED(Private, data)
    MARKED(Private | Saved | NotStored, keys)
    MARKED(Private | Saved | NotStored | MixedClasses, values)
    BEFORE_WRITING(BeforeWriting)
    AFTER_READING(AfterReading)
}
DESCRIBE(LargeStorage, Storage) { FIELDS(size) }
DESCRIBE(Node, Record) { FIELDS(next, all, token, id, amount, weight) }
DESCRIBE(A::Twin, Config) {}
DESCRIBE(B::Twin, Config) {}
DESCRIBE(Shelf<Token>, Record) { FIELDS(items) }
DESCRIBE(TokenShelf, Shelf<Token>) {}
DESCRIBE(Block, Component)
{
    FIELDS(m_Sort, m_TenPow, m_Title, m_Shadow, m_All, m_Named, m_Picture, m_Config)
    MARKED(Private, m_Value)
    PROPERTY(Value, SetValue)
    METHOD(Play) METHOD(Jump)
}
DESCRIBE(BigBlock, Block) {}
}
