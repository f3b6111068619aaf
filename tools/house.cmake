# How folders become libraries, test programs and the bench. Files are found by themselves, at any depth, and by their
# names: *_test.cpp, *_bench.cpp, *_fuzz.cpp, main.cpp or *_main.cpp, *.schema, and all else is the library's.
find_package(Python3 REQUIRED COMPONENTS Interpreter)

set(house_schema_dir ${CMAKE_BINARY_DIR}/schema)
include_directories(${CMAKE_SOURCE_DIR}/src ${house_schema_dir} ${CMAKE_SOURCE_DIR})

# The *.cpp files below folders of src/.
function(house_find out)
  set(files)
  foreach(folder ${ARGN})
    get_filename_component(folder ${CMAKE_SOURCE_DIR}/src/${folder} ABSOLUTE)
    file(GLOB_RECURSE found CONFIGURE_DEPENDS ${folder}/*.cpp)
    list(APPEND files ${found})
  endforeach()
  set(${out} ${files} PARENT_SCOPE)
endfunction()

# Gives a target its sources. Those of one folder are compiled as one unit, which reads their headers once. CMake's own
# unity build counts files off instead, so that one new file would shift and recompile every unit after it. A folder in
# house_halved is compiled as two units, since the build would wait for one; a file's name decides in which it is.
function(house_sources target)
  set(folders)
  foreach(source ${ARGN})
    get_source_file_property(alone ${source} SKIP_UNITY_BUILD_INCLUSION)
    if(alone OR NOT HOUSE_BATCHES)
      target_sources(${target} PRIVATE ${source})
      continue()
    endif()
    string(REPLACE "${house_schema_dir}/" "" name ${source})
    string(REPLACE "${CMAKE_SOURCE_DIR}/" "" name ${name})
    get_filename_component(folder ${name} DIRECTORY)
    if(folder IN_LIST house_halved)
      string(MD5 digest ${name})
      if(digest MATCHES "^[0-7]")
        string(APPEND folder "-2")
      endif()
    endif()
    list(APPEND folders ${folder})
    string(APPEND includes_${folder} "#include \"${name}\"\n")
  endforeach()
  list(REMOVE_DUPLICATES folders)
  foreach(folder ${folders})
    set(batch ${CMAKE_CURRENT_BINARY_DIR}/batches/${target}/${folder}.cpp)
    file(CONFIGURE OUTPUT ${batch} CONTENT "${includes_${folder}}")
    target_sources(${target} PRIVATE ${batch})
  endforeach()
endfunction()

# A source that is compiled by itself, with options of its own.
function(house_alone source)
  set_source_files_properties(${source} PROPERTIES SKIP_UNITY_BUILD_INCLUSION ON SKIP_PRECOMPILE_HEADERS ON
                              COMPILE_OPTIONS "${ARGN}")
endfunction()

# What tests are written in is watched for wild memory alone; the code that they test, for undefined behaviour too.
function(house_watch_less target headers)
  if(HOUSE_SANITIZE AND headers MATCHES "_test$")
    target_compile_options(${target} PRIVATE -fno-sanitize=undefined)
  endif()
endfunction()

# Headers that are compiled once for all targets that name them.
function(house_headers name)
  if(NOT HOUSE_BATCHES)
    return()
  endif()
  set(empty ${CMAKE_CURRENT_BINARY_DIR}/batches/empty.cpp)
  file(CONFIGURE OUTPUT ${empty} CONTENT "")
  add_library(${name}_headers OBJECT EXCLUDE_FROM_ALL ${empty})
  list(TRANSFORM ARGN REPLACE "(.+)" "<\\1>")
  target_precompile_headers(${name}_headers PRIVATE ${ARGN})
  add_dependencies(${name}_headers house_schemas)
  house_watch_less(${name}_headers ${name})
endfunction()

function(house_use_headers target name)
  add_dependencies(${target} house_schemas)
  set_target_properties(${target} PROPERTIES DEFINE_SYMBOL "")
  house_watch_less(${target} "${name}")
  if(HOUSE_BATCHES AND name)
    target_precompile_headers(${target} REUSE_FROM ${name}_headers)
  endif()
endfunction()

# Compiles the record schemas into headers and sources below the build folder. Gives the sources.
function(house_schemas folder sources_out)
  file(GLOB_RECURSE schemas CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/${folder}/*.schema)
  set(sources ${house_schema_dir}/${folder}/registry.cpp)
  set(headers)
  foreach(schema ${schemas})
    file(RELATIVE_PATH stem ${CMAKE_CURRENT_SOURCE_DIR} ${schema})
    string(REGEX REPLACE "\\.schema$" "" stem ${stem})
    list(APPEND headers ${house_schema_dir}/${stem}.h ${house_schema_dir}/${stem}_enums.h)
    list(APPEND sources ${house_schema_dir}/${stem}.cpp)
  endforeach()
  # The list changes when a schema goes. Else the registry would keep its records.
  set(listed ${house_schema_dir}/${folder}/schemas.txt)
  file(CONFIGURE OUTPUT ${listed} CONTENT "${schemas}\n")
  # Mistakes are told by a command of its own, with one output: ninja names all outputs of a command that fails.
  set(checked ${house_schema_dir}/${folder}/checked)
  set(compile Python3::Interpreter ${CMAKE_SOURCE_DIR}/tools/schema.py ${CMAKE_CURRENT_SOURCE_DIR} ${folder})
  add_custom_command(
    OUTPUT ${checked}
    COMMAND ${compile}
    COMMAND ${CMAKE_COMMAND} -E touch ${checked}
    DEPENDS ${schemas} ${listed} ${CMAKE_SOURCE_DIR}/tools/schema.py
    COMMENT "Checking the record schemas")
  add_custom_command(
    OUTPUT ${sources} ${headers}
    COMMAND ${compile} ${house_schema_dir}
    DEPENDS ${checked}
    COMMENT "Compiling the record schemas")
  add_custom_target(house_schemas DEPENDS ${sources} ${headers})
  set(${sources_out} ${sources} PARENT_SCOPE)
endfunction()

# house_library(name [FOLDERS ...] [WITHOUT folders...] [WRITTEN sources...] [LINKS ...] [HEADERS set | BUSY])
# One library from folders of src/, by default from the one of its name. A BUSY library is where tests spend their time:
# it is optimised a little even in the quick build.
function(house_library name)
  cmake_parse_arguments(ARG "BUSY" "HEADERS" "FOLDERS;WITHOUT;WRITTEN;LINKS" ${ARGN})
  if(NOT ARG_FOLDERS)
    set(ARG_FOLDERS ${name})
  endif()
  house_find(sources ${ARG_FOLDERS})
  house_find(others ${ARG_WITHOUT})
  list(REMOVE_ITEM sources "" ${others})
  list(APPEND sources ${ARG_WRITTEN})
  list(FILTER sources EXCLUDE REGEX "(_test|_bench|_fuzz|_main|/main)\\.cpp$")
  add_library(${name} EXCLUDE_FROM_ALL)
  house_sources(${name} ${sources})
  house_use_headers(${name} "${ARG_HEADERS}")
  target_link_libraries(${name} PUBLIC ${ARG_LINKS})
  if(ARG_BUSY AND HOUSE_QUICK AND NOT HOUSE_DEBUG)
    target_compile_options(${name} PRIVATE -O1)
  endif()
endfunction()

# house_tests(room [FOLDERS ...] [WRITTEN sources...] [SHARES n] [FIRST] HEADERS set LINKS ...)
# The test program of a room. Its tests are run in several shares at once where they take long; those of the longest
# rooms begin first, or the others would end long before them.
function(house_tests room)
  cmake_parse_arguments(ARG "FIRST" "HEADERS;SHARES" "FOLDERS;WRITTEN;LINKS" ${ARGN})
  if(NOT ARG_FOLDERS)
    set(ARG_FOLDERS ${room})
  endif()
  if(NOT ARG_SHARES)
    set(ARG_SHARES 1)
  endif()
  house_find(tests ${ARG_FOLDERS})
  list(APPEND tests ${ARG_WRITTEN})
  list(FILTER tests INCLUDE REGEX "_test\\.cpp$")
  if(NOT tests)
    return()
  endif()
  add_executable(${room}_test)
  house_sources(${room}_test ${tests})
  house_use_headers(${room}_test ${ARG_HEADERS})
  target_link_libraries(${room}_test PRIVATE ${ARG_LINKS} gtest_main gmock gtest)
  # Freed memory is kept for a while to find its late users. With the usual 256 MB a test takes a third longer; naming 30
  # callers of each allocation and giving memory back to the system cost a seventh. Without these options a report names
  # them all.
  set(asan quarantine_size_mb=32:malloc_context_size=5:allocator_release_to_os_interval_ms=-1)
  set(environment ASAN_OPTIONS=${asan} PREPARED_PLAYERS=${prepared_players} GTEST_TOTAL_SHARDS=${ARG_SHARES})
  set(cost 0)
  if(ARG_FIRST)
    set(cost 1000)  # more than ctest remembers of any other
  endif()
  math(EXPR last "${ARG_SHARES} - 1")
  foreach(share RANGE ${last})
    add_test(NAME ${room}.${share} COMMAND ${room}_test --gtest_brief=1 WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
    set_tests_properties(${room}.${share} PROPERTIES TIMEOUT 3600 COST ${cost} FIXTURES_REQUIRED players
                         ENVIRONMENT "${environment};GTEST_SHARD_INDEX=${share}")
  endforeach()
endfunction()

# house_program(name SOURCES ... HEADERS set LINKS ...)
function(house_program name)
  cmake_parse_arguments(ARG "" "HEADERS" "SOURCES;LINKS" ${ARGN})
  add_executable(${name} ${ARG_SOURCES})
  house_use_headers(${name} "${ARG_HEADERS}")
  target_link_libraries(${name} PRIVATE ${ARG_LINKS})
endfunction()
