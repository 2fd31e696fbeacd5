# Where the modules lie, and the program finds them.
set(ORVE_MODULES ${CMAKE_BINARY_DIR}/${CMAKE_INSTALL_LIBDIR}/orve)

# orve_tests(NAME [LIBRARIES target...]): the *_test.cpp of this folder, and of those in it, as one test program
function(orve_tests name)
  cmake_parse_arguments(PARSE_ARGV 1 its "" "" "LIBRARIES")
  file(GLOB tests CONFIGURE_DEPENDS *_test.cpp */*_test.cpp)
  if(tests)
    add_executable(${name} ${tests})
    target_link_libraries(${name} PRIVATE ${its_LIBRARIES} GTest::gtest_main)
    target_compile_definitions(${name} PRIVATE ORVE_TEST_FILES="${CMAKE_CURRENT_SOURCE_DIR}/test_files")
    set_target_properties(${name} PROPERTIES CXX_CLANG_TIDY "") # the linter takes longer than the compiler
    add_test(NAME ${name} COMMAND ${name})
    # Not the settings, logs and files of whoever builds.
    file(MAKE_DIRECTORY ${CMAKE_CURRENT_BINARY_DIR}/tmp)
    set(environment "ORVE_HOME=${CMAKE_CURRENT_BINARY_DIR}/home" "TMPDIR=${CMAKE_CURRENT_BINARY_DIR}/tmp")
    if(ORVE_CHECKED)
      list(APPEND environment "LSAN_OPTIONS=suppressions='${PROJECT_SOURCE_DIR}/cmake/leaks.txt':print_suppressions=0")
    endif()
    set_tests_properties(${name} PROPERTIES TIMEOUT 600 ENVIRONMENT "${environment}")
  endif()
endfunction()

# orve_module(NAME [USES module...] [LIBRARIES target...] [DATA file...]): one folder, one library, its data beside it.
# A module sees only the headers of the modules that it names, and the linker refuses what it uses without naming it.
function(orve_module name)
  cmake_parse_arguments(PARSE_ARGV 1 its "" "" "USES;LIBRARIES;DATA")
  file(GLOB sources CONFIGURE_DEPENDS *.cpp)
  file(GLOB tests CONFIGURE_DEPENDS *_test.cpp)
  list(REMOVE_ITEM sources ${tests} "")

  add_library(${name} SHARED ${sources}) # SHARED, not MODULE: tests link it
  target_link_libraries(${name} PRIVATE host support ${its_USES} ${its_LIBRARIES})
  target_precompile_headers(${name} REUSE_FROM support)
  target_include_directories(${name} PUBLIC ${CMAKE_CURRENT_SOURCE_DIR})
  foreach(used ${its_USES}) # a header may include those of the modules it uses; linking reaches no further than named
    target_include_directories(${name} INTERFACE $<TARGET_PROPERTY:${used},INTERFACE_INCLUDE_DIRECTORIES>)
  endforeach()
  target_link_options(${name} PRIVATE LINKER:-Bsymbolic-functions $<$<NOT:$<BOOL:${ORVE_CHECKED}>>:LINKER:--no-undefined>)
  set_target_properties(${name} PROPERTIES PREFIX "" LIBRARY_OUTPUT_DIRECTORY ${ORVE_MODULES}
                        BUILD_RPATH_USE_ORIGIN ON INSTALL_RPATH "$ORIGIN:$ORIGIN/..")
  install(TARGETS ${name} LIBRARY DESTINATION ${CMAKE_INSTALL_LIBDIR}/orve)

  foreach(file ${its_DATA})
    configure_file(${file} ${ORVE_MODULES}/${file} COPYONLY)
    install(FILES ${file} DESTINATION ${CMAKE_INSTALL_LIBDIR}/orve)
  endforeach()

  add_dependencies(product ${name})
  orve_tests(${name}_test LIBRARIES ${name} ${its_USES} ${its_LIBRARIES} host support)
endfunction()
