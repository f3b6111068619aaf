#!/usr/bin/env python3
"""The schema compiler: turns record schemas (docs/records.md) into C++.

  schema.py SOURCE_DIR FOLDER              tells the mistakes in the schemas below this folder of the sources
  schema.py SOURCE_DIR FOLDER OUTPUT_DIR   writes a header and a source per schema, and the registry of all

Records of a file named *_test.schema are for the tests beside it and stay out of the registry. Only files whose
text changes are rewritten, so that one changed schema recompiles little.
"""
import glob
import os
import re
import sys
import zlib

SCALARS = {
    'string': ('STRING', 'std::string'), 'bool': ('BOOL', 'bool'),
    'uint8': ('UINT8', 'std::uint8_t'), 'uint16': ('UINT16', 'std::uint16_t'),
    'int32': ('INT32', 'std::int32_t'), 'uint32': ('UINT32', 'std::uint32_t'),
    'int64': ('INT64', 'std::int64_t'), 'uint64': ('UINT64', 'std::uint64_t'),
    'float32': ('FLOAT32', 'float'), 'float64': ('FLOAT64', 'double'),
}
RANGES = {'uint8': (0, 2**8 - 1), 'uint16': (0, 2**16 - 1), 'int32': (-2**31, 2**31 - 1), 'uint32': (0, 2**32 - 1),
          'int64': (-2**63, 2**63 - 1), 'uint64': (0, 2**64 - 1)}

# Names that C++ or a system header takes.
TAKEN = set('''
alignas alignof and and_eq asm auto bitand bitor bool break case catch char char8_t char16_t char32_t class compl
concept const consteval constexpr constinit const_cast continue co_await co_return co_yield decltype default delete do
double dynamic_cast else enum explicit export extern false float for friend goto if inline int long mutable namespace
new noexcept not not_eq nullptr operator or or_eq private protected public register reinterpret_cast requires return
short signed sizeof static static_assert static_cast struct switch template this thread_local throw true try typedef
typeid typename union unsigned using virtual void volatile wchar_t while xor xor_eq
NULL TRUE FALSE EOF BUFSIZ DOMAIN SING OVERFLOW UNDERFLOW PLOSS TLOSS HUGE HUGE_VAL INFINITY NAN errno assert
stdin stdout stderr major minor makedev linux unix RAND_MAX EXIT_SUCCESS EXIT_FAILURE CHAR_BIT INT_MAX INT_MIN
signal_set Bool Status None_ ECHO PENDIN
'''.split())

MAX_FIELDS_WITH_MASK = 256


class Bad(Exception):
    pass


def crc28(text):
    return zlib.crc32(text.encode('ascii', 'replace')) & 0x0FFFFFFF


def entry_id(path):
    return crc28(path[1:] + '.conf.js')


def cpp(name):
    return name + '_' if name in TAKEN else name


def words_and_comment(line):
    """Splits a line into its words (quoted texts are one word) and the comment behind them."""
    words = []
    at = 0
    while at < len(line):
        if line[at].isspace():
            at += 1
        elif line[at] == '#':
            return words, line[at + 1:].strip()
        else:
            word = re.compile(r'"(?:[^"\\]|\\.)*"|List<[^>]*>|[^\s#"]+').match(line, at)
            if not word:
                raise Bad('an unfinished text')
            words.append(word[0])
            at = word.end()
    return words, ''


class Enum:
    def __init__(self, file, line, name, options, comment):
        self.file, self.line, self.name, self.comment = file, line, name, comment
        self.flags, self.ids, self.sources = False, None, []
        while options:
            option = options.pop(0)
            if option == 'flags':
                self.flags = True
            elif option == 'ids' and options:
                self.ids = options.pop(0)
            elif option == 'from' and options:
                self.sources, options = options, []
            else:
                raise Bad(f'unknown word "{option}"')
        self.items = []  # (name, value, comment); the value is None until the enumeration it comes from is known
        self.unscripted = set()
        self.needs, self.lists = set(), set()

    def add(self, words, comment):
        if words[-1] == 'unscripted':
            words.pop()
            self.unscripted.add(words[0])
        if any(words[0] == item[0] for item in self.items):
            raise Bad(f'{self.name} has {words[0]} twice')
        if len(words) == 1 and self.sources:
            self.items.append((words[0], None, comment))
            return
        if len(words) < 2 or not re.fullmatch(r'-?\d+|0x[0-9A-Fa-f]+', words[1]) or len(words) > 3:
            raise Bad('an item is a name, a number and perhaps the @path of its entry')
        name, value = words[0], int(words[1], 0)
        if not -2**31 <= value < 2**31:
            raise Bad(f'{value} does not fit an int32')
        path = words[2] if len(words) == 3 else self.ids + name if self.ids and value > 0 else None
        if path and path != '@?' and entry_id(path) != value:
            raise Bad(f'{name} is {value}, but the id of {path} is {entry_id(path)}')
        self.items.append((name, value, comment))


class Field:
    def __init__(self, words, comment):
        self.comment = comment
        self.poly = words[0] if words[0] in ('poly', 'ref') else None
        if self.poly:
            words = words[1:]
        listed = re.fullmatch(r'List<\s*(poly\s+)?([\w]+)\s*>', words[0])
        self.list = bool(listed)
        if listed:
            if self.poly:
                raise Bad(f'{self.poly} stands inside of List<>')
            self.poly = 'poly' if listed[1] else None
        self.type = listed[2] if listed else words[0]
        if len(words) < 2 or not re.fullmatch(r'\w+', words[1]):
            raise Bad('a field is a type and a name')
        self.name = words[1]
        self.default = None
        self.limits = {}  # what content may have in the field, as FieldLimits says it
        self.optional = self.localised = self.writable = self.unsaved = self.always_sent = False
        rest = words[2:]
        while rest:
            word = rest.pop(0)
            if word == '=' and rest:
                self.default = rest.pop(0)
            elif word == 'filled':
                self.limits['least'] = 1
            elif word in ('at_least', 'at_most') and rest:
                self.limits[word[3:]] = int(rest.pop(0))
            elif word == 'names' and rest:
                self.limits[word] = rest.pop(0)
            elif word in ('distinct', 'rising') and self.list:
                self.limits[word] = ''
                if rest[:1] == ['by'] and len(rest) > 1:
                    self.limits[word] = rest[1]
                    del rest[:2]
            elif word in ('optional', 'localised', 'writable', 'unsaved', 'always_sent'):
                setattr(self, word, True)
            else:
                raise Bad(f'unknown word "{word}"')


class Record:
    def __init__(self, file, line, kind, name, options, comment, factory):
        self.file, self.line, self.kind, self.name, self.comment = file, line, kind, name, comment
        self.base = self.count = self.id = self.key = None
        self.primary = []
        self.masked = kind == 'row'
        self.abstract = self.required = False
        self.factory = factory if kind == 'record' else None
        while options:
            option = options.pop(0)
            if option == ':' and kind == 'record' and options:
                self.base = options.pop(0)
            elif option in ('fields', 'id') and options:
                setattr(self, 'count' if option == 'fields' else 'id', int(options.pop(0)))
            elif option == 'key' and options:
                self.key = options.pop(0)
            elif option == 'primary':
                while options and options[0].isdigit():
                    self.primary.append(int(options.pop(0)))
            elif option == 'nofactory':
                self.factory = None
            elif option in ('abstract', 'masked', 'required'):
                setattr(self, option, True)
            else:
                raise Bad(f'unknown word "{option}"')
        self.own = []
        self.class_id = crc28(name)

    def add(self, words, comment):
        self.own.append(Field(words, comment))


class Rpc:
    """A call: its code, and the records that go out and come back."""

    def __init__(self, file, line, name, options, comment):
        self.file, self.line, self.name, self.comment = file, line, name, comment
        if not name.startswith('RPC_') or len(options) != 1 or not options[0].isdigit():
            raise Bad('a call is rpc RPC_NAME CODE')
        self.code = int(options[0])
        self.request, self.response = (
            Record(file, line, 'record', f'RPC_{part}_{name[4:]}', ['nofactory'], '', None) for part in ('REQ', 'RSP'))
        self.needs, self.lists = {self.request.name, self.response.name}, set()
        self.open = None

    def add(self, words, comment):
        if words in (['request'], ['response']):
            self.open = getattr(self, words[0])
        elif self.open:
            self.open.add(words, comment)
        else:
            raise Bad('fields stand below request or response')


class File:
    def __init__(self, source, path):
        self.path = path
        self.stem = os.path.relpath(path, source)[:-len('.schema')]  # records/match3/elements
        self.comment = ''
        self.decls = []

    def has_enums(self):
        return any(isinstance(decl, Enum) for decl in self.decls)


def parse(file, errors):
    """Reads one schema file. A comment belongs to what stands below it, or before it on the same line."""
    current, comment, factory = None, [], 'game'
    with open(file.path, encoding='utf-8') as lines:
        for number, line in enumerate(lines, 1):
            try:
                words, said = words_and_comment(line)
                if not words:
                    if said:
                        comment.append(said)
                    elif comment and not file.decls:
                        file.comment = '\n'.join(comment)
                        comment = []
                    else:
                        comment = []
                    continue
                comment, above = [], comment
                said = '\n'.join(above + ([said] if said else []))
                if line[0].isspace():
                    if current:
                        current.add(words, said)
                    continue
                current = None
                if words[0] == 'factory' and len(words) == 2:
                    factory = words[1]
                    continue
                if words[0] == 'enum' and len(words) > 1:
                    current = Enum(file, number, words[1], words[2:], said)
                elif words[0] in ('record', 'value', 'row') and len(words) > 1:
                    current = Record(file, number, words[0], words[1], words[2:], said, factory)
                elif words[0] == 'rpc' and len(words) > 1:
                    current = Rpc(file, number, words[1], words[2:], said)
                    file.decls += [current.request, current.response]
                else:
                    raise Bad(f'expected enum, value, record, row or rpc, not "{words[0]}"')
                file.decls.append(current)
            except Bad as bad:
                errors.append(f'{file.path}:{number}: {bad}')


class Model:
    """Every declaration of every file, checked."""

    def __init__(self, files, errors):
        self.files, self.errors, self.decls = files, errors, {}
        for file in files:
            for decl in file.decls:
                other = self.decls.setdefault(decl.name, decl)
                if other is not decl:
                    self.fail(decl, f'{decl.name} also stands in {other.file.path}:{other.line}')
        for enum in self.decls.values():
            if isinstance(enum, Enum):
                self.take_values(enum)
        ids = {}
        for record in self.records():
            other = ids.setdefault(record.class_id, record)
            if other is not record:
                self.fail(record, f'{record.name} and {other.name} have the same class id')
            self.check(record)
        if not errors:
            for record in self.records():
                self.check_fields(record)

    def take_values(self, enum):
        """Items without a number have that of the same name in the first source that knows it."""
        known, sources = {}, enum.sources
        enum.sources = []
        for source in sources:
            if not isinstance(self.decls.get(source), Enum):
                return self.fail(enum, f'{enum.name}: no enumeration {source}')
            self.take_values(self.decls[source])
            for name, value, _ in self.decls[source].items:
                known.setdefault(name, value)
        for name, value, _ in enum.items:
            if value is None and known.get(name) is None:
                return self.fail(enum, f'{enum.name}: none of {", ".join(sources)} has {name}')
        enum.items = [(name, known[name] if value is None else value, said) for name, value, said in enum.items]

    def fail(self, decl, text):
        self.errors.append(f'{decl.file.path}:{decl.line}: {text}')

    def records(self):
        return [decl for decl in self.decls.values() if isinstance(decl, Record)]

    def registered(self, kind):
        return sorted((decl for decl in self.decls.values()
                       if isinstance(decl, kind) and not decl.file.stem.endswith('_test')), key=lambda decl: decl.name)

    def check(self, record):
        """Bases and field types exist; notes which types must stand before this one, and which should."""
        record.needs, record.lists = set(), set()
        if record.base:
            base = self.decls.get(record.base)
            if not isinstance(base, Record) or base.kind != 'record':
                return self.fail(record, f'{record.name}: no record {record.base} to derive from')
            record.needs.add(record.base)
        for field in record.own:
            named = field.limits.get('names')
            if named and not isinstance(self.decls.get(named), Record):
                self.fail(record, f'{record.name}.{field.name}: no record {named} to name')
            for key in filter(None, (field.limits.get('distinct'), field.limits.get('rising'))):
                entry = self.decls.get(field.type)
                if not isinstance(entry, Record) or key not in [own.name for own in self.all_fields(entry)[0]]:
                    self.fail(record, f'{record.name}.{field.name}: its entries have no field {key}')
            if field.type in SCALARS:
                if field.poly or (field.list and field.type == 'bool'):
                    self.fail(record, f'{record.name}.{field.name}: no such list or reference')
                continue
            type = self.decls.get(field.type)
            if not type:
                self.fail(record, f'{record.name}.{field.name}: unknown type {field.type}')
            elif field.poly and (not isinstance(type, Record) or type.kind != 'record'):
                self.fail(record, f'{record.name}.{field.name}: {field.type} is no class record')
            elif field.list and not field.poly and isinstance(type, Record):
                record.lists.add(field.type)
            elif not field.poly or (field.poly == 'poly' and not field.list) or field.default == 'new':
                record.needs.add(field.type)

    def all_fields(self, record):
        chain = []
        while record:
            if record in chain:
                self.fail(record, f'{record.name} derives from itself')
                break
            chain.insert(0, record)
            record = self.decls.get(record.base)
        fields = [field for part in chain for field in part.own]
        return [f for f in fields if not f.unsaved], [f for f in fields if f.unsaved]

    def check_fields(self, record):
        saved, unsaved = self.all_fields(record)
        names = [field.name for field in saved + unsaved]
        for name in sorted({name for name in names if names.count(name) > 1}):
            self.fail(record, f'{record.name} has the field {name} twice')
        if record.count is not None and record.count != len(saved):
            self.fail(record, f'{record.name} has {len(saved)} fields, not {record.count}')
        if record.id is not None and record.id != record.class_id:
            self.fail(record, f'{record.name} has the class id {record.class_id}, not {record.id}')
        if record.masked and len(saved) > MAX_FIELDS_WITH_MASK:
            self.fail(record, f'{record.name} has more fields than a mask holds')
        if record.key and record.key not in names:
            self.fail(record, f'{record.name} has no field {record.key} for its key')
        if any(index >= min(len(saved), 64) for index in record.primary):
            self.fail(record, f'{record.name} has no primary field {max(record.primary)}')
        for field in record.own:
            if field.localised and not field.list and '_' + field.name not in names:
                self.fail(record, f'{record.name}.{field.name}: no _{field.name} beside it')
            try:
                field.initial, field.written_initial = self.initial(field)
            except (Bad, ValueError) as bad:
                self.fail(record, f'{record.name}.{field.name}: {bad}')

    def initial(self, field):
        """The start value in C++ and the table's member for it."""
        text = field.default
        if text is None:
            return None, None
        if field.list and re.fullmatch(r'\w+\(\)', text):
            return text, None
        if field.poly == 'ref' and text == 'new':
            return text, '.integer = 1'
        if field.list or field.poly:
            raise Bad('only single values have a default; a list has the function that gives it')
        type = self.decls.get(field.type)
        if isinstance(type, Record):
            if not text.startswith('"') or not type.own or type.own[0].type != 'string' or type.own[0].list:
                raise Bad('a record starts with a text in the first of its own fields')
            name = f'game::{field.type}'
            return f'[] {{ {name} r; r.{cpp(type.own[0].name)} = {text}; return r; }}()', f'.text = {text}'
        if field.type == 'string':
            if not text.startswith('"'):
                raise Bad('a text stands in quotes')
            return text, f'.text = {text}'
        if field.type == 'bool':
            if text not in ('true', 'false'):
                raise Bad('true or false')
            return text, f'.integer = {text}'
        if field.type.startswith('float'):
            value = float(text)
            return repr(value) + ('f' if field.type == 'float32' else ''), f'.number = {value!r}'
        if field.type in SCALARS:
            value = int(text, 0)
            low, high = RANGES[field.type]
            if not low <= value <= high:
                raise Bad(f'{value} does not fit')
            if value >= 2**63:
                return f'{value}u', f'.integer = {value - 2**64}'
            return str(value), f'.integer = {value}'
        return self.enum_initial(self.decls[field.type], text)

    def enum_initial(self, enum, text):
        values = {name: value for name, value, _ in enum.items}
        if re.fullmatch(r'-?\d+', text):
            return f'{enum.name}({text})', f'.integer = {text}'
        parts = text.split('|')
        for part in parts:
            if part not in values:
                raise Bad(f'{enum.name} has no {part}')
        total = 0
        for part in parts:
            total |= values[part]
        return ' | '.join(f'{enum.name}::{cpp(part)}' for part in parts), f'.integer = {total}'


def in_order(decls, model):
    """The declarations so that each stands behind what it needs, and behind what it lists where that's possible."""
    done, open_, order = set(), [], []

    def closure(decl, seen):
        if decl not in seen:
            seen.add(decl)
            for need in decl.needs:
                closure(model.decls[need], seen)
        return seen

    def visit(decl):
        if decl in done or decl not in decls:
            return
        if decl in open_:
            loop = ' -> '.join(d.name for d in open_[open_.index(decl):] + [decl])
            raise Bad(f'{decl.file.path}:{decl.line}: records hold each other: {loop}')
        open_.append(decl)
        for need in sorted(decl.needs):
            visit(model.decls[need])
        for name in sorted(decl.lists):
            if not closure(model.decls[name], set()) & set(open_):
                visit(model.decls[name])
        open_.pop()
        done.add(decl)
        order.append(decl)

    for decl in decls:
        visit(decl)
    return order


def groups(model):
    """Files that name each other's types in a ring share one header: gives each file its group."""
    edges = {file: {model.decls[need].file for decl in file.decls for need in decl.needs | decl.lists
                    if not isinstance(model.decls[need], Enum)} - {file}
             for file in model.files}
    reach = {}
    for file in model.files:
        seen, todo = set(), [file]
        while todo:
            for next_ in edges[todo.pop()]:
                if next_ not in seen:
                    seen.add(next_)
                    todo.append(next_)
        reach[file] = seen
    group = {}
    for file in model.files:
        group[file] = [other for other in model.files if other is file or (other in reach[file] and file in reach[other])]
    return group


def comment_lines(text, indent=''):
    return [f'{indent}// {line}' for line in text.split('\n')] if text else []


def with_comment(line, text):
    """Behind the line where there is room, else above it."""
    indent = line[:len(line) - len(line.lstrip())]
    if text and '\n' not in text and len(line) + len(text) + 5 <= 110:
        return [f'{line}  // {text}']
    return comment_lines(text, indent) + [line]


class Writer:
    def __init__(self, model):
        self.model = model

    def is_record(self, name):
        return isinstance(self.model.decls.get(name), Record)

    def field_type(self, field):
        type = SCALARS[field.type][1] if field.type in SCALARS else field.type
        if field.poly:
            type = f'Poly<{type}>'
        return f'std::vector<{type}>' if field.list else type

    def member(self, record, field):
        type, name = self.field_type(field), cpp(field.name)
        if field.initial == 'new':
            return f'  {type} {name}{{new {field.type}}};'
        if field.initial:
            return f'  {type} {name} = {field.initial};'
        if field.poly == 'poly' and not field.list and not self.model.decls[field.type].abstract:
            return f'  {type} {name}{{new {field.type}}};'
        if field.list or field.poly or field.type == 'string' or self.is_record(field.type):
            return f'  {type} {name};'
        return f'  {type} {name}{{}};' if field.type not in SCALARS else f'  {type} {name} = ' + (
            'false;' if field.type == 'bool' else '0;')

    def enum(self, enum):
        lines = comment_lines(enum.comment) + [f'enum class {enum.name} : std::int32_t {{']
        for name, value, comment in enum.items:
            lines += with_comment(f'  {cpp(name)} = {value},', comment)
        lines += ['};',
                  f'namespace tables {{ extern const EnumTable {enum.name}; }}',
                  f'inline const EnumTable& TableOf({enum.name}) {{ return tables::{enum.name}; }}']
        if enum.flags:
            lines += ['template <>', f'inline constexpr bool is_flags<{enum.name}> = true;']
        return lines + ['']

    def record(self, record):
        is_class = record.kind == 'record'
        base = f' : {record.base or "BaseMetaStruct"}' if is_class else ''
        lines = [f'namespace tables {{ extern const RecordTable {record.name}; }}']
        lines += comment_lines(record.comment) + [f'struct {record.name}{base} {{']
        lines += [f'  static constexpr std::uint32_t STATIC_CLASS_ID = {record.class_id};',
                  f'  static constexpr const RecordTable& TABLE = tables::{record.name};']
        if is_class:
            lines += ['  const RecordTable& getTable() const override;']
        if record.own:
            lines += ['']
        for field in record.own:
            if field.list and field.initial:
                lines += [f'  static {self.field_type(field)} {field.initial};']
            lines += with_comment(self.member(record, field), field.comment)
        count = len(self.model.all_fields(record)[0])
        if record.masked:
            lines += [f'  FieldsMask fields_mask{{{count}}};']
        texts = [f.name[1:] for f in record.own if f.localised and not f.list]
        if texts:
            lines += ['']
        for text in texts:
            lines += [f'  std::string {cpp(text)}() const;', f'  std::string plural_{text}(double n) const;']
        lines += [f'  void {cpp(f.name[1:])}(std::string text) {{ {f.name} = std::move(text); }}'
                  for f in record.own if f.writable]
        operations = self.operations(record, count)
        if operations:
            lines += [''] + operations
        return lines + ['};', '']

    def rpc(self, rpc):
        return comment_lines(rpc.comment) + [
            f'struct {rpc.name} : Rpc<{rpc.request.name}, {rpc.response.name}> {{',
            f'  static constexpr std::int32_t CODE = {rpc.code};',
            '  std::int32_t getCode() const override { return CODE; }',
            f'  std::string_view getName() const override {{ return "{rpc.name}"; }}', '};', '']

    def operations(self, record, count):
        lines = []
        if record.kind != 'record':
            writable = 'fields_mask.GetDirtyFieldsCount() + 2' if record.masked else str(count)
            lines += ['  std::uint32_t CLASS_ID() const { return STATIC_CLASS_ID; }',
                      f'  std::int32_t getFieldsCount() const {{ return {count}; }}',
                      f'  std::int32_t getWritableFieldsCount() const {{ return {writable}; }}',
                      '  void reset() { ResetRecord({TABLE, this}); }',
                      '  void syncFields(const MetaSyncContext& ctx) { SyncRecordFields({TABLE, this}, ctx); }']
        if record.masked:
            lines += [f'  void ResetFieldMask() {{ fields_mask = FieldsMask::MakeClean({count}); }}',
                      f'  void SetDirtyMask() {{ fields_mask = FieldsMask::MakeDirty({count}); }}',
                      '  void SetDirtyMaskDeep() { MarkDirtyDeep({TABLE, this}); }']
        if record.primary:
            marks = ' '.join(f'fields_mask.SetMask({index}, true);' for index in record.primary)
            lines += [f'  void SetPrimaryFieldsChanged() {{ {marks} }}']
        if record.key:
            key = cpp(record.key)
            field = next(f for f in record.own if f.name == record.key)
            if isinstance(self.model.decls.get(field.type), Enum):
                key = f'std::uint64_t(std::int32_t({key}))'
            lines += [f'  std::uint64_t getPrimaryId() const {{ return {key}; }}']
        return lines

    def header(self, file, group):
        if group[0] is not file:
            return '\n'.join([self.generated(file), '#pragma once', '', f'#include "{group[0].stem}.h"', ''])
        decls = [decl for member in group for decl in member.decls if not isinstance(decl, Enum)]
        order = in_order(decls, self.model)
        needed = [self.model.decls[need] for decl in decls for need in decl.needs | decl.lists]
        includes = {need.file.stem for need in needed if not isinstance(need, Enum) and need.file not in group}
        includes |= {f'{need.file.stem}_enums' for need in needed if isinstance(need, Enum)}
        includes |= {f'{member.stem}_enums' for member in group if member.has_enums()}
        lines = [self.generated(file)] + comment_lines(file.comment) + ['#pragma once', '', '#include "records/record.h"']
        if any(isinstance(decl, Rpc) for decl in decls):
            lines += ['#include "records/rpc.h"']
        lines += [f'#include "{stem}.h"' for stem in sorted(includes)]
        lines += ['', 'namespace game {', '']
        later = self.named_ahead(order)
        if later:
            lines += [f'struct {name};' for name in later] + ['']
        for decl in order:
            lines += {Record: self.record, Rpc: self.rpc}[type(decl)](decl)
        return '\n'.join(lines + ['}  // namespace game', ''])

    def enums_header(self, file):
        """Enumerations have a header of their own: a field of one costs its includers nothing else."""
        lines = [self.generated(file), '#pragma once', '', '#include "records/record.h"', '', 'namespace game {', '']
        for decl in file.decls:
            if isinstance(decl, Enum):
                lines += self.enum(decl)
        return '\n'.join(lines + ['}  // namespace game', ''])

    def named_ahead(self, order):
        """Records that a field names before the header defines them, or that it never does."""
        defined, ahead = set(), set()
        for decl in order:
            if isinstance(decl, Record):
                ahead |= {field.type for field in decl.own if self.is_record(field.type) and field.type not in defined
                          and (field.poly or self.model.decls[field.type] in order)} - {decl.name}
            defined.add(decl.name)
        return sorted(ahead)

    def generated(self, file):
        return f'// Written by tools/schema.py from src/{file.stem}.schema.'

    def source(self, file):
        mentioned = {field.type for decl in file.decls if isinstance(decl, Record) for field in decl.own
                     if field.list and self.is_record(field.type)}
        includes = sorted({self.model.decls[name].file.stem for name in mentioned} - {file.stem})
        lines = [self.generated(file), f'#include "{file.stem}.h"', '', '#include <cstddef>', '',
                 '#include "records/list_ops.h"', '#include "records/localised.h"']
        lines += [f'#include "{stem}.h"' for stem in includes]
        lines += ['', '// Records are laid out with single inheritance only, where offsetof holds.',
                  '#pragma GCC diagnostic ignored "-Winvalid-offsetof"', '', 'namespace game {', '',
                  'namespace tables {', '']
        for decl in file.decls:
            lines += {Enum: self.enum_table, Record: self.record_table, Rpc: lambda rpc: []}[type(decl)](decl)
        lines += ['}  // namespace tables', '']
        for decl in file.decls:
            if isinstance(decl, Record):
                lines += self.members(decl)
        return '\n'.join(lines + ['', '}  // namespace game', ''])

    def enum_table(self, enum):
        lines = []
        if enum.items:
            lines = [f'static constexpr EnumItem {enum.name}_items[] = {{']
            lines += [f'    {{"{name}", {value}' + (', false' if name in enum.unscripted else '') + '},'
                      for name, value, _ in enum.items] + ['};']
        items = f'{enum.name}_items' if enum.items else 'nullptr'
        flags = 'true' if enum.flags else 'false'
        return lines + [f'constinit const EnumTable {enum.name}{{"{enum.name}", {flags}, {len(enum.items)}, {items}}};', '']

    def record_table(self, record):
        saved, unsaved = self.model.all_fields(record)
        lines = []
        if saved or unsaved:
            lines += [f'static constexpr Field {record.name}_fields[] = {{']
            lines += [self.field_row(record, field) for field in saved + unsaved] + ['};']
        lines += [f'constinit const RecordTable {record.name}{{',
                  f'    .name = "{record.name}",',
                  f'    .class_id = {record.class_id},',
                  f'    .fields_count = {len(saved)},']
        if unsaved:
            lines += [f'    .unsaved_fields = {len(unsaved)},']
        if saved or unsaved:
            lines += [f'    .fields = {record.name}_fields,']
        if record.kind == 'record':
            lines += [f'    .base = &{record.base},' if record.base else '    .base = &BaseMetaStruct::TABLE,']
            if not record.abstract:
                lines += [f'    .create = []() -> BaseMetaStruct* {{ return new game::{record.name}; }},']
        if record.masked:
            lines += [f'    .mask_offset = offsetof(game::{record.name}, fields_mask),']
        if record.key:
            lines += [f'    .key_field = {[f.name for f in saved].index(record.key)},']
        if record.primary:
            lines += [f'    .primary_fields = {sum(1 << index for index in record.primary)},']
        return lines + ['};', '']

    def field_row(self, record, field):
        type = self.model.decls.get(field.type)
        row = [f'.name = "{field.name}"']
        if field.type in SCALARS:
            row += [f'.kind = FieldKind::{SCALARS[field.type][0]}']
        elif isinstance(type, Enum):
            row += ['.kind = FieldKind::ENUM']
        else:
            row += ['.kind = FieldKind::' + (field.poly.upper() if field.poly else 'RECORD')]
        if field.localised:
            row += ['.localised = true']
        if field.always_sent:
            row += ['.always_sent = true']
        if field.unsaved:
            row += ['.options = MetaSyncFieldOpts::SKIP_NOT_IN_MASK']
        elif field.optional or (record.kind == 'row' and not record.required):
            row += ['.options = MetaSyncFieldOpts::SKIP_OPTIONAL']
        row += [f'.offset = offsetof(game::{record.name}, {cpp(field.name)})']
        if field.list:
            element = SCALARS[field.type][1] if field.type in SCALARS else f'game::{field.type}'
            ops = 'row_list_ops' if isinstance(type, Record) and type.kind == 'row' else 'list_ops'
            row += [f'.list = &{ops}<' + (f'Poly<{element}>' if field.poly else element) + '>']
        if isinstance(type, Record):
            row += [f'.record = &{field.type}']
        if isinstance(type, Enum):
            row += [f'.enumeration = &{field.type}']
        if field.list and field.initial:
            owner = f'game::{record.name}'
            row += [f'.initial = {{.start = [](void* list) {{ *static_cast<decltype({owner}::{cpp(field.name)})*>(list) = '
                    f'{owner}::{field.initial}; }}}}']
        elif field.default is not None:
            row += [f'.initial = {{{field.written_initial}}}']
        return '    {' + ', '.join(row) + '},'

    def members(self, record):
        lines = []
        if record.kind == 'record':
            lines += [f'const RecordTable& {record.name}::getTable() const {{ return TABLE; }}']
        for field in record.own:
            if field.localised and not field.list:
                text = field.name[1:]
                lines += [f'std::string {record.name}::{cpp(text)}() const {{ return LocalisedText({field.name}, _{field.name}); }}',
                          f'std::string {record.name}::plural_{text}(double n) const {{ '
                          f'return LocalisedText({field.name}, _{field.name}, n); }}']
        return lines

    def registry(self):
        """Every table by name, and the rows of each factory by class id."""
        records, enums = self.model.registered(Record), self.model.registered(Enum)
        factories = {}
        for record in records:
            if record.factory and not record.abstract:
                factories.setdefault(record.factory, []).append(record)
        factories.setdefault('game', [])
        lines = ['// Written by tools/schema.py from all schemas.', '#include "records/registry.h"', '',
                 'namespace game {', '', 'namespace tables {']
        lines += [f'extern const RecordTable {record.name};' for record in records]
        lines += [f'extern const EnumTable {enum.name};' for enum in enums]
        lines += ['}  // namespace tables', '', 'namespace {', '']

        def rows(name, type, decls):
            return ([f'constexpr const {type}* {name}[] = {{'] + [f'    &tables::{decl.name},' for decl in decls] +
                    ['    nullptr,', '};', ''])
        lines += rows('records_by_name', 'RecordTable', records) + rows('enums_by_name', 'EnumTable', enums)
        spelled = {'names': '&tables::{}'.format, 'distinct': '"{}"'.format, 'rising': '"{}"'.format}
        limited = [(record, field) for record in records for field in record.own if field.limits]
        lines += ['constexpr FieldLimits field_limits[] = {']
        lines += [f'    {{.record = &tables::{record.name}, .field = "{field.name}"' +
                  ''.join(f', .{name} = {spelled.get(name, str)(field.limits[name])}'
                          for name in ('least', 'most', 'names', 'distinct', 'rising') if name in field.limits) + '},'
                  for record, field in limited]
        lines += ['    {},', '};', '']
        for factory, made in sorted(factories.items()):
            lines += rows(f'made_by_{factory}', 'RecordTable', sorted(made, key=lambda r: r.class_id))
        lines += ['}  // namespace', '',
                  f'TableList<RecordTable> AllRecords() {{ return {{records_by_name, {len(records)}}}; }}',
                  f'TableList<EnumTable> AllEnums() {{ return {{enums_by_name, {len(enums)}}}; }}',
                  f'std::span<const FieldLimits> AllLimits() {{ return {{field_limits, {len(limited)}}}; }}',
                  'TableList<RecordTable> RecordsMadeBy(std::string_view factory) {']
        lines += [f'  if (factory == "{factory}") return {{made_by_{factory}, {len(made)}}};'
                  for factory, made in sorted(factories.items())]
        return '\n'.join(lines + ['  return {};', '}', '', '}  // namespace game', ''])


def write(path, text):
    """Leaves a file that holds the text already as it is."""
    try:
        with open(path, encoding='utf-8') as old:
            if old.read() == text:
                return
    except OSError:
        os.makedirs(os.path.dirname(path), exist_ok=True)
    with open(path, 'w', encoding='utf-8') as new:
        new.write(text)


def main(source, folder, output=None):
    files = [File(source, path) for path in sorted(glob.glob(f'{source}/{folder}/**/*.schema', recursive=True))]
    errors = []
    for file in files:
        parse(file, errors)
    texts = {}
    if not errors:
        model = Model(files, errors)
    if not errors:
        writer, group = Writer(model), groups(model)
        try:
            for file in files:
                texts[f'{output}/{file.stem}.h'] = writer.header(file, group[file])
                texts[f'{output}/{file.stem}_enums.h'] = writer.enums_header(file)
                texts[f'{output}/{file.stem}.cpp'] = writer.source(file)
            texts[f'{output}/records/registry.cpp'] = writer.registry()
        except Bad as bad:
            errors.append(str(bad))
    if errors:
        sys.exit('\n'.join(errors))
    if output:
        for path, text in texts.items():
            write(path, text)


main(*sys.argv[1:])
